// Which player the stage needs, and whether it is to be heard here.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "providers/shared_media/shared_media_controller.h"
#include "ui/model/page_model.h"

namespace ui {

class SharedMediaModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ REQUIRED)
  Q_PROPERTY(ui::SharedMediaModel::Kind kind READ kind NOTIFY changed FINAL)
  // Who drives it, for everybody else; empty for that one.
  Q_PROPERTY(QString driver READ driver NOTIFY changed FINAL)
  Q_PROPERTY(bool muted READ muted NOTIFY changed FINAL)

 public:
  enum Kind { Nothing, Video, File };
  Q_ENUM(Kind)

  ~SharedMediaModel() override;

  // Nothing, too, while a newer view shows the meeting's video: two would sound twice, and both
  // would say where it stands.
  Kind kind() const { return isInFront_ ? kind_ : Nothing; }
  QString driver() const;
  // Whoever drives has the player's own switch.
  bool muted() const { return muted_ && !isController_; }
  Q_INVOKABLE void toggleMuted();

 protected:
  void start() override;

 private:
  QString meetingId_;
  Kind kind_ = Nothing;
  bool isController_ = false;
  bool muted_ = false;
  bool isInFront_ = true;
  kit::Subscription views_;
};

}  // namespace ui

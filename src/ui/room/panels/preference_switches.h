// The switches of one part of the room's settings: what they are called and whether they are on.
#pragma once

#include <QtQml/qqmlregistration.h>

#include <QVariantList>

#include "ui/model/page_model.h"

namespace ui {

class PreferenceSwitches : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(Group group MEMBER group_ NOTIFY changed FINAL)
  // {text, description, value, enabled}
  Q_PROPERTY(QVariantList rows READ rows NOTIFY changed FINAL)
  // Whether a shared screen fills the whole window.
  Q_PROPERTY(
      bool entersFullscreen READ entersFullscreen WRITE setEntersFullscreen NOTIFY changed FINAL)

 public:
  enum Group { Chat, Reactions, OthersShare, IShare };
  Q_ENUM(Group)

  QVariantList rows() const;
  bool entersFullscreen() const;
  void setEntersFullscreen(bool on);

  Q_INVOKABLE void toggle(int row);

 protected:
  void start() override;

 private:
  Group group_ = Chat;
};

}  // namespace ui

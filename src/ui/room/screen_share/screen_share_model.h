// The button that shares the user's screen: whether it may, and the way from a press to the share.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "media/media_client.h"
#include "ui/model/page_model.h"

namespace ui {

class ScreenShareModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ FINAL)
  Q_PROPERTY(bool sharing READ isSharing NOTIFY changed FINAL)
  // To start; stopping always is.
  Q_PROPERTY(bool allowed READ isAllowed NOTIFY changed FINAL)

 public:
  bool isSharing() const { return sharing_; }
  bool isAllowed() const { return allowed_; }

  // Starts to share, or asks what to do with the present share. A press during that is none.
  Q_INVOKABLE void press();

 protected:
  void start() override;

 private:
  struct Sharer {
    QString identity;
    QString name;
  };

  void refresh();
  std::optional<Sharer> otherSharer() const;
  bool isActive() const;

  kit::Task<> handle();
  kit::Task<> begin();
  kit::Task<> takeOver(Sharer other);
  kit::Task<> manage();
  kit::Task<> change();
  kit::Task<> end();
  // Asks for a source and shares it; says itself what went wrong. Only the shares that it is to
  // replace may be there by then.
  kit::Task<> share(QStringList replaced = {});
  kit::Task<> shareChosen(std::shared_ptr<media::MediaClient> client, QStringList replaced);

  QString meetingId_;
  bool sharing_ = false;
  bool allowed_ = true;
  bool busy_ = false;
};

}  // namespace ui

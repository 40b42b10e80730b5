// Where the meeting is in a video that does not play here, and the way to it in a browser.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "config/video_site.h"
#include "core/utils/server_time.h"
#include "providers/shared_media/shared_media_controller.h"
#include "ui/model/page_model.h"

namespace ui {

class VideoCardModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ REQUIRED)
  Q_PROPERTY(QString title READ title NOTIFY changed FINAL)
  Q_PROPERTY(QString picture READ picture NOTIFY changed FINAL)
  Q_PROPERTY(QString position READ position NOTIFY changed FINAL)
  Q_PROPERTY(bool wasOpened MEMBER wasOpened_ NOTIFY changed FINAL)

 public:
  QString title() const { return session_.title.value_or(QString()); }
  QString picture() const;
  // "07:05", "1:02:09"; empty while nobody says so.
  QString position() const;

  Q_INVOKABLE void open();

 protected:
  void start() override;

 private:
  std::int64_t nowMs() const { return core::serverNow(*clock_).millis(); }
  std::int64_t seconds() const;

  QString meetingId_;
  config::VideoSite site_;
  std::shared_ptr<kit::Clock> clock_;
  providers::SharedMediaSession session_;
  bool isController_ = false;
  kit::Timer tick_;
  bool wasOpened_ = false;
};

}  // namespace ui

// A video file on its way to everybody in the meeting, for the line that tells of it.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "providers/shared_media/film_upload.h"
#include "ui/model/page_model.h"

namespace ui {

class FilmUploadModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ REQUIRED)
  Q_PROPERTY(bool sending READ isSending NOTIFY changed FINAL)
  Q_PROPERTY(int percent READ percent NOTIFY changed FINAL)
  Q_PROPERTY(QString text READ text NOTIFY changed FINAL)      // empty when there is none
  Q_PROPERTY(QString action READ action NOTIFY changed FINAL)  // what can be done with it

 public:
  bool isSending() const { return film_.step == Step::sending; }
  int percent() const { return film_.percent; }
  QString text() const;
  QString action() const;

  Q_INVOKABLE void act();
  Q_INVOKABLE void end();

 protected:
  void start() override;

 private:
  using Step = providers::FilmUploadState::Step;

  QString meetingId_;
  providers::FilmUploadState film_;
};

}  // namespace ui

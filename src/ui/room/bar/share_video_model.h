// Finds out whether a video can be watched together, and starts it for everybody.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "ui/model/page_model.h"

namespace ui {

class ShareVideoModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ FINAL)
  Q_PROPERTY(bool busy MEMBER busy_ NOTIFY changed FINAL)
  Q_PROPERTY(QString errorText MEMBER errorText_ NOTIFY changed FINAL)

 public:
  // Opens the dialog around this model.
  static void ask(const QString& meetingId);

  // A link, or the video's id. Does nothing while another one is looked at.
  Q_INVOKABLE void submit(const QString& text);

 Q_SIGNALS:
  void started();

 protected:
  void start() override {}

 private:
  kit::Task<> play(QString videoId);
  void show(bool busy, const QString& errorText = {});

  QString meetingId_;
  bool busy_ = false;
  QString errorText_;
};

}  // namespace ui

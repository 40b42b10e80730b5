// Finds out whether a video can be watched together, and starts it for everybody.
#pragma once

#include <QtQml/qqmlregistration.h>
#include <QUrl>

#include "ui/model/page_model.h"

namespace ui {

class ShareVideoModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ FINAL)
  Q_PROPERTY(bool busy MEMBER busy_ NOTIFY changed FINAL)
  Q_PROPERTY(QString errorText MEMBER errorText_ NOTIFY changed FINAL)
  Q_PROPERTY(QString fileName READ fileName NOTIFY changed FINAL)  // of the user's own, if chosen

 public:
  // Opens the dialog around this model.
  static void ask(const QString& meetingId);

  QString fileName() const;
  // In place of a link; an empty one takes it back.
  Q_INVOKABLE void choose(const QUrl& file);
  // The chosen file, or a link or the video's id. Does nothing while another one is looked at.
  Q_INVOKABLE void submit(const QString& text);

 Q_SIGNALS:
  void started();

 protected:
  void start() override {}

 private:
  kit::Task<> play(QString videoId);
  void send();
  void show(bool busy, const QString& errorText = {});

  QString meetingId_;
  QUrl file_;
  bool busy_ = false;
  QString errorText_;
};

// Of a video that the user has just started: everybody's stage may be taken.
void tellIfVideoWaits(const kit::Container& values, const QString& meetingId);

}  // namespace ui

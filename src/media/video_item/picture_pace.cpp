#include "media/video_item/picture_pace.h"

#include <algorithm>

#include <QCoreApplication>
#include <QPointer>

namespace media {

PicturePace& PicturePace::instance() {
  static QPointer<PicturePace> pace;
  if (!pace) pace = new PicturePace(QCoreApplication::instance());
  return *pace;
}

PicturePace::PicturePace(QObject* parent) : QObject(parent) {
  next_.setSingleShot(true);
  next_.setTimerType(Qt::PreciseTimer);
  connect(&next_, &QTimer::timeout, this, &PicturePace::redraw);
}

void PicturePace::ask(std::chrono::milliseconds gap) {
  const std::chrono::milliseconds passed(sinceLast_.isValid() ? sinceLast_.elapsed() : gap.count());
  const auto wait = std::max(gap - passed, std::chrono::milliseconds(0));
  if (!next_.isActive() || wait < next_.remainingTimeAsDuration()) next_.start(wait);
}

void PicturePace::redraw() {
  sinceLast_.start();
  Q_EMIT redraws();
}

}  // namespace media

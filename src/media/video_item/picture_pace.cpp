#include "media/video_item/picture_pace.h"

#include <algorithm>

#include <QCoreApplication>
#include <QPointer>

namespace media {
namespace {

using std::chrono::milliseconds;

// Shorter than the time between two pictures of any camera, so that none is left out.
constexpr milliseconds forPictures(30);
// Longer than most cameras take for a picture.
constexpr milliseconds forCompany(70);
// Smooth enough for what moves slowly where no pictures do.
constexpr milliseconds alone(45);

}  // namespace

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

void PicturePace::askForPicture() {
  sincePicture_.start();
  ask(forPictures);
}

void PicturePace::askForStep() { ask(picturesMove() ? forCompany : alone); }

void PicturePace::askForChange() { ask(picturesMove() ? forCompany : milliseconds(0)); }

bool PicturePace::picturesMove() const {
  return sincePicture_.isValid() && sincePicture_.elapsed() < forCompany.count();
}

void PicturePace::ask(milliseconds gap) {
  const milliseconds passed(sinceLast_.isValid() ? sinceLast_.elapsed() : gap.count());
  const auto wait = std::max(gap - passed, milliseconds(0));
  if (!next_.isActive() || wait < next_.remainingTimeAsDuration()) next_.start(wait);
}

void PicturePace::redraw() {
  sinceLast_.start();
  Q_EMIT redraws();
}

}  // namespace media

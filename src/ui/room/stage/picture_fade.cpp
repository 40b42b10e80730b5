#include "picture_fade.h"

#include <algorithm>

#include "media/video_item/picture_pace.h"

namespace ui {

using media::PicturePace;

PictureFade::PictureFade(QObject* parent) : QObject(parent) {
  connect(&PicturePace::instance(), &PicturePace::redraws, this, &PictureFade::step);
}

void PictureFade::setShown(bool shown) {
  if (std::exchange(shown_, shown) == shown) return;
  sinceStep_.start();
  PicturePace::instance().askForStep();
}

void PictureFade::step() {
  if (!sinceStep_.isValid()) return;
  const qreal part = static_cast<qreal>(sinceStep_.restart()) / std::max(duration_, 1);
  value_ = std::clamp(value_ + (shown_ ? part : -part), 0.0, 1.0);
  if (value_ == (shown_ ? 1 : 0))
    sinceStep_.invalidate();
  else
    PicturePace::instance().askForStep();
  Q_EMIT valueChanged();
}

}  // namespace ui

#include "selfie_model.h"

#include <QBuffer>
#include <QTransform>

namespace ui {

void SelfieModel::take(const media::VideoSource& camera) {
  if (camera.isNull()) return;
  tap_ = camera.track()->pictures().listen([this](const media::VideoFrame& frame) {
    QMetaObject::invokeMethod(this, [this, frame] { keep(frame); }, Qt::QueuedConnection);
  });
}

void SelfieModel::keep(const media::VideoFrame& frame) {
  // More may be on their way; the first one counts.
  if (!tap_ || frame.isNull()) return;
  tap_.end();
  QByteArray photo;
  QBuffer buffer(&photo);
  frame.toImage().transformed(QTransform().rotate(frame.rotation())).save(&buffer, "jpg", 90);
  Q_EMIT taken(photo);
}

}  // namespace ui

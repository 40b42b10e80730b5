#include "media/ffi/mute_signal.h"

#include <QTimer>

#include "media/ffi/library.h"

namespace media::ffi {
namespace {

constexpr std::chrono::milliseconds rest{150};

}  // namespace

void MuteSignal::tell(bool muted) {
  wanted_ = muted;
  next();
}

void MuteSignal::tellAgain() {
  repeats_ = true;
  next();
}

void MuteSignal::next() {
  if (rests_ || (told_ == wanted_ && !repeats_)) return;
  // A repetition goes there and, after the rest, back again.
  told_ = !told_;
  repeats_ = false;
  rests_ = true;
  QTimer::singleShot(rest, &Library::instance(), [weak = weak_from_this()] {
    const auto self = weak.lock();
    if (!self) return;
    self->rests_ = false;
    self->next();
  });
  pb::FfiRequest request;
  request.mutable_local_track_mute()->set_track_handle(track_);
  request.mutable_local_track_mute()->set_mute(told_);
  try {
    Library::instance().request(request);
    changes_.send(told_);
  } catch (const MediaError&) {
    // The track is being taken down.
  }
}

}  // namespace media::ffi

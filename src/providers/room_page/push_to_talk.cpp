#include "providers/room_page/push_to_talk.h"

#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/devices/device_button.h"
#include "providers/devices/local_media_control.h"

using namespace Qt::StringLiterals;

namespace providers {

bool PushToTalk::press(Key key, bool belongsElsewhere) {
  if (key == Key::up) {
    const bool was = held_;
    release();
    return was;
  }
  if (held_) return true;
  const auto microphone =
      context_.values.read(deviceButtonProvider(media::TrackSource::microphone));
  if (belongsElsewhere || !context_.room().isLive() || microphone.on) return false;
  speak(true);
  return true;
}

void PushToTalk::release() {
  if (held_) speak(false);
}

bool PushToTalk::isOnAir() const { return held_ && context_.room().isMicrophoneEnabled(); }

// The microphone's changes stand in a queue, so the last one holds.
void PushToTalk::speak(bool on) {
  held_ = on;
  context_.screen.refresh();
  context_.perform(context_.values.read(localMediaControlProvider)->setMicrophoneEnabled(on),
                   l10n::texts().room_unableToUpdateMicrophone());
}

}  // namespace providers

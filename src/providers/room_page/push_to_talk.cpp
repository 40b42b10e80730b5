#include "providers/room_page/push_to_talk.h"

#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/devices/local_media_control.h"
#include "providers/room_session/publishing.h"

using namespace Qt::StringLiterals;

namespace providers {

bool PushToTalk::press(Key key, bool belongsElsewhere) {
  if (key == Key::up) {
    const bool was = onAir_;
    release();
    return was;
  }
  if (key == Key::repeated || onAir_) return onAir_;
  return !belongsElsewhere && begin();
}

bool PushToTalk::begin() {
  const auto room = desk_.room();
  if (!room.isLive() || room.isMicrophoneEnabled()) return false;
  if (mayPublish(room, media::TrackSource::microphone))
    speak(true);
  else
    desk_.screen.toast(l10n::texts().room_audioDisabledByHost());
  return true;
}

void PushToTalk::release() {
  if (onAir_) speak(false);
}

// The microphone's changes stand in a queue, so the last one holds.
void PushToTalk::speak(bool on) {
  onAir_ = on;
  desk_.screen.refresh();
  kit::spawn(desk_.values.read(localMediaControlProvider)->setMicrophoneEnabled(on),
             u"[room] push-to-talk"_s);
}

}  // namespace providers

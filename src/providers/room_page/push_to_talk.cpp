#include "providers/room_page/push_to_talk.h"

#include "kit/state/basics.h"
#include "l10n/localization.h"
#include "providers/devices/device_button.h"
#include "providers/devices/local_media_control.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

constexpr kit::Duration longestTap = 400ms;

}  // namespace

PushToTalk::Taken PushToTalk::press(Key key, Use use) {
  if (key == Key::up) {
    if (std::exchange(tap_, std::nullopt)) return Taken::asPress;
    const bool was = held_;
    release();
    return was ? Taken::yes : Taken::no;
  }
  if (held_ || tap_) return Taken::yes;
  const auto microphone =
      context_.values.read(deviceButtonProvider(media::TrackSource::microphone));
  if (use == Use::writes || !context_.room().isLive() || microphone.on) return Taken::no;
  if (use == Use::talks)
    speak(true);
  else
    tap_ = context_.values.read(kit::clockProvider)->after(longestTap, [this] {
      tap_.reset();
      speak(true);
    });
  return Taken::yes;
}

void PushToTalk::release() {
  tap_.reset();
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

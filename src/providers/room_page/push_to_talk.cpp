#include "providers/room_page/push_to_talk.h"

#include "kit/state/basics.h"
#include "l10n/localization.h"
#include "providers/devices/device_button.h"
#include "providers/devices/local_media_control.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

// Who types holds the key no longer. In the last moment a busy program hears that it came up.
constexpr kit::Duration longestTap = 250ms, lastMoment = 50ms;

}  // namespace

bool PushToTalk::press() {
  if (held_ || tap_) return true;
  const auto microphone =
      context_.values.read(deviceButtonProvider(media::TrackSource::microphone));
  if (!context_.room().isLive() || microphone.on) return false;
  const auto clock = context_.values.read(kit::clockProvider);
  tap_ = clock->after(longestTap, [this, clock] {
    tap_ = clock->after(lastMoment, [this] {
      tap_.reset();
      speak(true);
    });
  });
  return true;
}

PushToTalk::Taken PushToTalk::release() {
  const auto taken = tap_ ? Taken::asTap : held_ ? Taken::yes : Taken::no;
  tap_.reset();
  if (held_) speak(false);
  return taken;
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

#include "providers/room_session/absence.h"

#include <algorithm>

#include "kit/state/basics.h"
#include "providers/devices/local_media_control.h"
#include "providers/devices/screen_sharing.h"
#include "providers/room_session/outage_times.h"

namespace providers {

void Absence::end() { seen_ = ref_.read(kit::clockProvider)->steadyNow(); }

bool Absence::isShort() const {
  return ref_.read(kit::clockProvider)->steadyNow() - seen_ < shortAbsence;
}

void Absence::judge() {
  const auto control = ref_.read(localMediaControlProvider);
  const auto now = ref_.read(kit::clockProvider)->steadyNow();
  if (std::min(now - seen_, now - control->lastPress()) <= longestReturn) return;
  control->fallSilent();
  ref_.read(screenSharingProvider)->endAfterAbsence();
  seen_ = now;  // what he turns on from here on is his wish
}

}  // namespace providers

// What the local user may do in the open meeting, and why not.
//
// Hosts change the rules at any moment, and many roads lead to the same act. So the act itself asks
// when it begins, and again after each wait in it:
//
//   demand(ref, Act::speak);  // throws NotAllowed
//
// Buttons follow mayProvider(Act::speak) to be grey and show whyNot(Act::speak). To end what the
// user himself sends, shares or records needs no leave. For the chat see chat_people.h.
#pragma once

#include "data/failure.h"
#include "kit/state/container.h"
#include "media/media_types.h"

namespace providers {

enum class Act {
  speak,  // turn on the own microphone
  film,   // turn on the own camera
  shareScreen,
  recordHere,  // on this device
  recordInCloud,
  rename,         // oneself
  lead,           // mute, ask, ring and remove others, and choose what all of them see
  appointCoHosts  // and whatever else is the host's alone
};

// To send from a device or a screen.
Act actOf(media::TrackSource source);

// What nobody has forbidden yet is allowed: the service has the last word.
extern const kit::Family<kit::Provider<bool>, Act> mayProvider;

// What to tell the user who may not.
QString whyNot(Act act);

class NotAllowed : public data::Failure {
 public:
  explicit NotAllowed(Act act) : Failure(whyNot(act)) {}
};

void demand(const kit::state::Reader& values, Act act);

}  // namespace providers

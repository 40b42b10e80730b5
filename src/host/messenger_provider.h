// The application's end of the channels to its host, for whoever calls it.
#pragma once

#include "host/method_channel.h"
#include "kit/state/container.h"

namespace host {

// Null where no host is.
extern const kit::Cell<const Messenger*> messengerProvider;

}  // namespace host

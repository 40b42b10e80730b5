// The one client through which the program speaks to media rooms and devices.
#pragma once

#include "kit/state/container.h"
#include "media/media_client.h"

namespace services {

extern const kit::Provider<std::shared_ptr<media::MediaClient>> mediaClientProvider;

}  // namespace services

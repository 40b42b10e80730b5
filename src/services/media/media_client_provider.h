// The one client through which the program speaks to media rooms and devices.
#pragma once

#include "kit/state/container.h"
#include "media/media_client.h"

namespace services {

inline const kit::Provider<std::shared_ptr<media::MediaClient>> mediaClientProvider{
    "mediaClient", [](kit::Ref) { return media::createMediaClient(); }};

}  // namespace services

#include "config/livekit_config.h"

namespace config {

const kit::Provider<LiveKitConfig> liveKitConfigProvider{
    "liveKitConfig", [](kit::Ref) { return LiveKitConfig::defaults(); }};

}  // namespace config

#include "services/media/media_client_provider.h"

namespace services {
namespace {

// For trying the program where there is no camera.
media::DeviceSet wantedDevices() {
  using enum media::DeviceSet;
  return qEnvironmentVariable("PALVORA_DEVICES") == QStringLiteral("synthetic") ? synthetic
                                                                                : computer;
}

}  // namespace

const kit::Provider<std::shared_ptr<media::MediaClient>> mediaClientProvider{
    "mediaClient", [](kit::Ref) { return media::createMediaClient(wantedDevices()); }};

}  // namespace services

#include "providers/room_media/device_providers.h"

#include "kit/state/basics.h"
#include "services/media/media_client_provider.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {

services::DeviceLists MediaDevicesNotifier::build() {
  const auto client = ref().read(services::mediaClientProvider);
  settled_.emplace(ref().read(kit::clockProvider), 250ms);
  changes_ = client->deviceChanges().listen([this](const services::Devices& devices) {
    settled_->call([this, devices] {
      kit::logDebug(u"[devices] now there are %1"_s.arg(devices.size()));
      setState(services::sortDevices(devices));
    });
  });
  ref().onDispose([this] {
    changes_.end();
    settled_.reset();
  });
  return services::sortDevices(client->devices());
}

}  // namespace providers

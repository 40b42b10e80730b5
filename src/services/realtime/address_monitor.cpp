#include "services/realtime/address_monitor.h"

namespace services {

int AddressMonitor::build() {
  address_ = std::make_unique<platform::OwnAddress>();
  QObject::connect(address_.get(), &platform::OwnAddress::changed, address_.get(),
                   [this] { setState(state() + 1); });
  ref().onDispose([this] { address_.reset(); });
  return 0;
}

const kit::NotifierProvider<AddressMonitor> addressMonitorProvider{"addressMonitor",
                                                                   kit::Keep::always};

}  // namespace services

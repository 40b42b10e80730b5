// Counts how often this computer has come to reach others by another address.
#pragma once

#include "kit/state/notifier.h"
#include "platform/own_address.h"

namespace services {

class AddressMonitor : public kit::Notifier<int> {
 protected:
  int build() override;

 private:
  std::unique_ptr<platform::OwnAddress> address_;
};

extern const kit::NotifierProvider<AddressMonitor> addressMonitorProvider;

}  // namespace services

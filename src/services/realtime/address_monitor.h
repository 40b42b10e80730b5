// Notices when this computer reaches others by another address than before: after a change of the
// network, or of its cable. What was open at the old address is dead, but would hang for half a
// minute before anybody found out.
#pragma once

#include <QHostAddress>
#include <QSocketNotifier>

#include "kit/state/notifier.h"
#include "kit/tasks.h"

namespace services {

// Counts the changes.
class AddressMonitor : public kit::Notifier<int> {
 protected:
  int build() override;

 private:
  void look();

  QList<QHostAddress> used_;
  std::shared_ptr<QSocketNotifier> news_;
  std::optional<kit::Debounce> settling_;
};

extern const kit::NotifierProvider<AddressMonitor> addressMonitorProvider;

}  // namespace services

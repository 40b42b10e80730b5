// The machine's network connections, as the desktop reports them.
#pragma once

#include <QObject>

#include "kit/state/notifier.h"

namespace services {

enum class ConnectionKind { none, wired, wireless, mobile, bluetooth, other };
using Connectivity = QList<ConnectionKind>;

inline bool isOffline(const Connectivity& reading) {
  return reading.isEmpty() || reading.contains(ConnectionKind::none);
}

class ConnectivityMonitor : public kit::Notifier<Connectivity> {
 protected:
  Connectivity build() override;

 private:
  std::unique_ptr<QObject> listening_;
};

extern const kit::NotifierProvider<ConnectivityMonitor> connectivityProvider;

}  // namespace services

#include "services/realtime/connectivity.h"

#include <QNetworkInformation>

#include "kit/log.h"

namespace services {
namespace {

using Medium = QNetworkInformation::TransportMedium;

Connectivity readingOf(const QNetworkInformation& network) {
  if (network.reachability() == QNetworkInformation::Reachability::Disconnected)
    return {ConnectionKind::none};
  switch (network.transportMedium()) {
    case Medium::Ethernet:
      return {ConnectionKind::wired};
    case Medium::WiFi:
      return {ConnectionKind::wireless};
    case Medium::Cellular:
      return {ConnectionKind::mobile};
    case Medium::Bluetooth:
      return {ConnectionKind::bluetooth};
    default:
      return {ConnectionKind::other};
  }
}

}  // namespace

Connectivity ConnectivityMonitor::build() {
  QNetworkInformation::loadBackendByFeatures(QNetworkInformation::Feature::Reachability);
  const auto* network = QNetworkInformation::instance();
  if (!network) {
    // Then calls find out by themselves.
    kit::logWarning(QStringLiteral("Nobody here reports the network's state; it counts as there"));
    return {ConnectionKind::other};
  }
  listening_ = std::make_unique<QObject>();
  const auto changed = [this, network] { setState(readingOf(*network)); };
  QObject::connect(network, &QNetworkInformation::reachabilityChanged, listening_.get(), changed);
  QObject::connect(network, &QNetworkInformation::transportMediumChanged, listening_.get(),
                   changed);
  return readingOf(*network);
}

const kit::NotifierProvider<ConnectivityMonitor> connectivityProvider{"connectivity",
                                                                      kit::Keep::always};

}  // namespace services

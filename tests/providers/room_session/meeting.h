// A meeting whose companions, network and way to the service are the test's own.
#pragma once

#include "providers/joining/join_values.h"
#include "providers/joining/room_values.h"
#include "providers/room_session/room_reconnect_controller.h"
#include "services/realtime/address_monitor.h"
#include "services/realtime/connectivity.h"
#include "services/realtime/reachability_service.h"
#include "testing/meeting.h"

namespace room_test {

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;
using fake_service::FakeSender;
using kit::Json;
using testing_kit::await;
using testing_kit::deliverEvents;
using testing_kit::endOf;
using testing_kit::waitUntil;

// A token as the media server reads it.
inline std::string tokenFor(const Json& claims) {
  const auto part = QByteArray::fromStdString(claims.dump())
                        .toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals);
  return "e30." + part.toStdString() + ".x";
}

// Notes when it is called, and can hold up the join.
struct Companion : providers::RoomCompanion {
  QStringList calls;
  std::optional<kit::Completer<>> gate;

  void joining() override { calls += u"joining"_s; }
  kit::Task<> connected(std::shared_ptr<media::MediaRoom>) override {
    calls += u"connected"_s;
    if (const auto closed = gate) co_await *closed;
  }
  void happened(const media::RoomEvent&) override { calls += u"happened"_s; }
  void ended() override { calls += u"ended"_s; }
};

struct Reachability : services::ReachabilityService {
  using ReachabilityService::ReachabilityService;
  bool reachable = true;
  kit::Task<bool> isBackendReachable() override { co_return reachable; }
};

struct Network : services::ConnectivityMonitor {
  void become(services::ConnectionKind kind) { setState({kind}); }
  services::Connectivity build() override { return {services::ConnectionKind::wired}; }
};

struct Address : services::AddressMonitor {
  void change() { setState(state() + 1); }
  int build() override { return 0; }
};

struct Surroundings {
  std::shared_ptr<Companion> companion = std::make_shared<Companion>();
  std::shared_ptr<Reachability> reachability =
      std::make_shared<Reachability>(std::make_shared<kit::ManualClock>());
  std::shared_ptr<Network> network = std::make_shared<Network>();
  std::shared_ptr<Address> address = std::make_shared<Address>();

  std::vector<kit::Override> overrides() const {
    using namespace services;
    return {
        kit::overrideWith(
            addressMonitorProvider,
            [one = address](kit::Ref) -> std::shared_ptr<AddressMonitor> { return one; }),
        kit::overrideWith(providers::roomCompanionsProvider,
                          [one = companion](kit::Ref) { return providers::RoomCompanions{one}; }),
        kit::overrideWith(
            reachabilityServiceProvider,
            [one = reachability](kit::Ref) -> std::shared_ptr<ReachabilityService> { return one; }),
        kit::overrideWith(
            connectivityProvider,
            [one = network](kit::Ref) -> std::shared_ptr<ConnectivityMonitor> { return one; })};
  }
};

class Meeting : protected Surroundings, public testing_kit::Meeting {
 protected:
  Meeting() : testing_kit::Meeting(Surroundings::overrides()) {}

  int tokensFor(const QString& meeting) const {
    return service->count(u"/meetings/%1/livekit/token"_s.arg(meeting));
  }
};

}  // namespace room_test

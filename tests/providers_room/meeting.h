// A meeting without a network: the service answers as the test says, the media client is a fake,
// time stands still.
#pragma once

#include "fake_service/fake_sender.h"
#include "media/testing/fake_media.h"
#include "providers/room_notifier.h"
#include "providers/room_reconnect_controller.h"
#include "providers/room_values.h"
#include "services/connectivity.h"
#include "services/reachability_service.h"
#include "testing/testing.h"

namespace room_test {

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;
using fake_service::FakeSender;
using kit::Json;
using testing_kit::await;
using testing_kit::deliverEvents;
using testing_kit::waitUntil;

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

class Meeting : public testing::Test {
 protected:
  static constexpr auto tokenPath = "/meetings/%1/livekit/token";

  Meeting() {
    service->answer = [this](const core::HttpRequest& call) {
      return refusal && call.path.endsWith(u"/livekit/token")
                 ? *refusal
                 : FakeSender::json(200, {{"accessToken", "token-%1"_L1.arg(call.path)},
                                          {"wsUrl", "ws://media"},
                                          {"roomName", "room"},
                                          {"participantId", "me"},
                                          {"chatToken", "chat"}});
    };
  }

  providers::RoomState state() const { return container.read(providers::roomNotifierProvider); }
  int tokensFor(const QString& meeting) const {
    return service->count(QString::fromLatin1(tokenPath).arg(meeting));
  }
  void join(const QString& meeting = u"m1"_s, bool takeover = false) {
    await(session->connect(meeting, u"Ada"_s, std::nullopt, takeover));
  }
  int called(const QString& call) const {
    return static_cast<int>(std::ranges::count_if(
        client->calls(), [&](const QString& line) { return line.startsWith(call); }));
  }

  std::shared_ptr<kit::ManualClock> clock = std::make_shared<kit::ManualClock>();
  std::shared_ptr<FakeSender> service = std::make_shared<FakeSender>();
  std::shared_ptr<media::FakeMediaClient> client = std::make_shared<media::FakeMediaClient>();
  std::shared_ptr<Companion> companion = std::make_shared<Companion>();
  std::shared_ptr<Reachability> reachability = std::make_shared<Reachability>(clock);
  std::shared_ptr<Network> network = std::make_shared<Network>();
  std::optional<core::HttpResponse> refusal;  // of every token
  kit::Container container{overrides()};
  kit::Subscription open = container.keep(providers::roomNotifierProvider);
  std::shared_ptr<providers::RoomNotifier> session =
      container.holder(providers::roomNotifierProvider);

 private:
  std::vector<kit::Override> overrides() {
    using namespace kit;
    auto all = FakeSender::overrides(service);
    all.push_back(
        overrideWith(clockProvider, [this](Ref) -> std::shared_ptr<Clock> { return clock; }));
    all.push_back(
        overrideWith(services::mediaClientProvider,
                     [this](Ref) -> std::shared_ptr<media::MediaClient> { return client; }));
    all.push_back(overrideWith(providers::roomCompanionsProvider,
                               [this](Ref) { return providers::RoomCompanions{companion}; }));
    all.push_back(overrideWith(
        services::reachabilityServiceProvider,
        [this](Ref) -> std::shared_ptr<services::ReachabilityService> { return reachability; }));
    all.push_back(overrideWith(
        services::connectivityProvider,
        [this](Ref) -> std::shared_ptr<services::ConnectivityMonitor> { return network; }));
    return all;
  }
};

}  // namespace room_test

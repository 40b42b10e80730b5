// The user's devices over real media, as somebody else in the room sees them.
#include <atomic>

#include "fake_service/fake_sender.h"
#include "providers/devices/device_switching.h"
#include "providers/devices/screen_sharing.h"
#include "providers/joining/pre_meeting_preferences.h"
#include "providers/room_session/room_notifier.h"
#include "testing/media_server.h"
#include "testing/testing.h"

using namespace providers;
using namespace testing_kit;
using namespace Qt::StringLiterals;
using namespace std::chrono_literals;
using fake_service::FakeSender;
using Source = media::TrackSource;

namespace {

class RealMedia : public testing::Test {
 protected:
  void SetUp() override {
    if (const auto reason = media_test::whyNoMedia(); !reason.empty()) GTEST_SKIP() << reason;
    server.emplace();
    service->answer = [this](const core::HttpRequest&) {
      return FakeSender::json(200, {{"accessToken", server->token(u"room"_s, u"ann"_s)},
                                    {"wsUrl", server->url()},
                                    {"roomName", "room"},
                                    {"participantId", "ann"}});
    };
  }

  std::vector<kit::Override> overrides() {
    auto all = FakeSender::overrides(service);
    all.push_back(kit::overrideWith(services::mediaClientProvider, [](kit::Ref) {
      return media::createMediaClient(media::DeviceSet::synthetic);
    }));
    return all;
  }

  std::optional<media_test::MediaServer> server;
  std::shared_ptr<FakeSender> service = std::make_shared<FakeSender>();
};

TEST_F(RealMedia, ShowsAndHidesTheUserAsAsked) {
  const auto benClient = media::createMediaClient(media::DeviceSet::synthetic);
  const auto ben = await(benClient->connect(server->url(), server->token(u"room"_s, u"ben"_s), {}));

  kit::Container container(overrides());
  const auto open = container.keep(roomNotifierProvider);
  const auto session = container.holder(roomNotifierProvider);
  const auto control = container.read(localMediaControlProvider);
  container.set(preMeetingPreferencesProvider, {.cameraEnabled = true, .micEnabled = true});
  await(session->connect(u"m1"_s, u"Ann"_s, std::nullopt));
  ASSERT_TRUE(container.read(roomNotifierProvider).isConnected());

  const auto seen = [&](Source source) -> const media::Publication* {
    for (const auto& one : ben->remoteParticipants())
      if (one.identity == u"ann") return one.publication(source);
    return nullptr;
  };
  const auto isOn = [&](Source source, bool on) {
    return waitUntil([&] {
      return seen(source) && seen(source)->muted == !on &&
             container.read(roomNotifierProvider).localParticipant()->publication(source)->muted ==
                 !on;
    });
  };
  EXPECT_TRUE(isOn(Source::camera, true));
  EXPECT_TRUE(isOn(Source::microphone, true));

  await(control->toggleMicrophone());
  EXPECT_TRUE(isOn(Source::microphone, false));
  await(control->toggleCamera());
  EXPECT_TRUE(isOn(Source::camera, false));

  // Another camera in place of the muted one is muted from its first moment.
  bool shown = false;
  const auto watch = ben->events().listen([&](const media::RoomEvent&) {
    shown |= seen(Source::camera) && !seen(Source::camera)->muted;
  });
  const QString before = seen(Source::camera)->sid;
  await(container.read(deviceSwitchingProvider)->switchCameraDevice(u"another"_s));
  EXPECT_TRUE(
      waitUntil([&] { return seen(Source::camera) && seen(Source::camera)->sid != before; }));
  EXPECT_TRUE(isOn(Source::camera, false));
  EXPECT_FALSE(shown);

  await(control->toggleCamera());
  EXPECT_TRUE(isOn(Source::camera, true));
  ben->setSubscribed(seen(Source::camera)->sid, true);
  ASSERT_TRUE(waitUntil([&] { return seen(Source::camera)->track != nullptr; }));
  std::atomic<int> pictures = 0;
  const auto eyes = seen(Source::camera)->track->pictures().listen([&](auto&) { ++pictures; });
  EXPECT_TRUE(waitUntil([&] { return pictures > 5; }));

  const auto sharing = container.read(screenSharingProvider);
  await(sharing->setScreenShareEnabled(true, u"synthetic"_s));
  EXPECT_TRUE(isOn(Source::screenShare, true));
  await(sharing->setScreenShareEnabled(false));
  EXPECT_TRUE(waitUntil([&] { return !seen(Source::screenShare); }));

  await(session->disconnect());
  await(ben->disconnect());
}

}  // namespace

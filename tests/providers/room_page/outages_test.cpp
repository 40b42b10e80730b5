// The service and its media server die again and again, with real media and in real time.
#include "person_on_page.h"
#include "providers/devices/screen_sharing.h"
#include "providers/room_session/room_reconnect_controller.h"

using namespace room_page_test;
using media::TrackSource;

namespace {

class Outages : public testing::Test {
 protected:
  void SetUp() override {
    if (const auto reason = room_test::whyNoMedia(); !reason.empty()) GTEST_SKIP() << reason;
    service.emplace();
    ada.emplace();
    ada->signIn(u"demo@example.com"_s);
    meeting = ada->meetingNamed(u"Product sync"_s);
    ben.emplace();
    ben->container.set(joinValuesProvider(meeting), {.guestName = u"Ben"_s});
    for (auto* const person : {&*ada, &*ben}) person->open(meeting);
    ASSERT_TRUE(testing_kit::waitUntil([&] { return areTogether(); }));
  }
  void TearDown() override {
    ben.reset();
    ada.reset();
  }
  bool areTogether() const {
    return ada->state().isConnected() && ben->state().isConnected() && ada->see(*ben) &&
           ben->see(*ada);
  }

  std::optional<testing_kit::Standin> service;
  QString meeting;
  std::optional<PersonOnPage> ada, ben;
};

TEST_F(Outages, TwentyInARowAreSurvived) {
  testing_kit::await(
      ada->container.read(screenSharingProvider)->setScreenShareEnabled(true, u"synthetic"_s));
  for (int i = 0; i < 20; ++i) {
    service->kill();
    // Into every moment of the way back.
    testing_kit::waitUntil([] { return false; }, 37ms * (i % 5));
    service->start();
    testing_kit::waitUntil([] { return false; }, 61ms * (i % 7));
  }
  const auto phase = ada->container.read(roomReconnectControllerProvider).phase;
  EXPECT_TRUE(ada->state().isConnected() || ada->state().isReconnecting() ||
              phase != RoomReconnectPhase::idle)
      << ada->state().toText().toStdString();
  ASSERT_TRUE(testing_kit::waitUntil([&] { return areTogether(); }))
      << ada->state().toText().toStdString() << ben->state().toText().toStdString();
  EXPECT_TRUE(ada->receives(*ben, TrackSource::camera));
  EXPECT_TRUE(ben->receives(*ada, TrackSource::microphone));
  // The screen is shared on, or she was told that it is not.
  const bool shares = ada->state().isScreenShareEnabled();
  EXPECT_EQ(ada->screen.told.size(), shares ? 0 : 1);
  EXPECT_TRUE(!shares || ben->receives(*ada, TrackSource::screenShare));
  EXPECT_EQ(ada->devices->running(), shares ? 3 : 2) << "one camera and one microphone";

  for (auto* const person : {&*ada, &*ben}) {
    testing_kit::await(person->page->leaving.goBack());
    person->close();
    EXPECT_TRUE(testing_kit::waitUntil([&] { return person->devices->running() == 0; }));
  }
}

TEST_F(Outages, WhoStopsSharingMeanwhileCanShareAgain) {
  const auto share = [this](bool on) {
    const auto sharing = ada->container.read(screenSharingProvider);
    testing_kit::await(sharing->setScreenShareEnabled(on, u"synthetic"_s));
  };
  share(true);
  service->kill();
  ASSERT_TRUE(testing_kit::waitUntil([&] { return ada->state().isReconnecting(); }));
  share(false);
  service->start();
  ASSERT_TRUE(testing_kit::waitUntil([&] { return areTogether(); }));
  share(true);
  EXPECT_TRUE(ben->receives(*ada, TrackSource::screenShare));
}

TEST_F(Outages, LeavingADeadMeetingTakesNoTime) {
  service->kill();
  for (auto* const person : {&*ada, &*ben}) {
    // Whoever waited for an answer would do so for 3 s.
    testing_kit::await(person->page->leaving.goBack(), 2900ms);
    person->close();
    EXPECT_TRUE(testing_kit::waitUntil([&] { return person->devices->running() == 0; }));
    EXPECT_TRUE(person->container.read(roomReconnectControllerProvider).phase ==
                RoomReconnectPhase::idle);
  }
}

}  // namespace

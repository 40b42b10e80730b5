// From a link to the meeting, with a service.
#include "data/repositories/meeting_repository.h"
#include "media/testing/fake_media.h"
#include "providers/account/auth_notifier.h"
#include "providers/app/app_router.h"
#include "providers/app/link_intake.h"
#include "providers/app/ring_provider.h"
#include "providers/joining/join_values.h"
#include "providers/meetings/recent_meetings.h"
#include "providers/realtime/websocket_provider.h"
#include "services/media/media_client_provider.h"
#include "storage/storage_service.h"
#include "testing/standin.h"
#include "testing/typist.h"
#include "ui/pages/auth/page_driver.h"

using namespace testing_kit;
using namespace Qt::StringLiterals;

namespace {

class Journey : public testing::Test {
 protected:
  static std::vector<kit::Override> ownDevices() {
    return {kit::overrideWith(services::storageServiceProvider,
                              [](kit::Ref) { return services::StorageService::inMemory(); }),
            kit::overrideWith(services::mediaClientProvider,
                              [](kit::Ref) -> std::shared_ptr<media::MediaClient> {
                                return std::make_shared<media::FakeMediaClient>();
                              })};
  }

  // The demo user's meeting with this title.
  QString meetingCalled(const QString& title) {
    const auto repository = host.read(data::meetingRepositoryProvider);
    for (const auto& meeting : await(repository->getMeetings()))
      if (meeting.title == title) return meeting.meetingUuid;
    throw std::runtime_error("no such meeting");
  }
  void SetUp() override {
    await(
        host.holder(providers::authNotifierProvider)->login(u"demo@example.com"_s, u"palvora1"_s));
  }
  void follow(const QString& meeting) {
    guest.read(providers::linkIntakeProvider)
        ->handle(service.address("web") + u"/join/"_s + meeting);
  }
  void signIn() {
    await(guest.holder(providers::authNotifierProvider)
              ->login(u"farid@example.com"_s, u"palvora1"_s));
    guest.holder(providers::webSocketNotifierProvider)->connect().detach();
    ASSERT_TRUE(
        waitUntil([&] { return guest.read(providers::webSocketNotifierProvider).isConnected(); }));
  }
  void call(const QString& meeting) {
    service.post(u"/meetings/"_s + meeting + u"/ring"_s, {{"user", "farid"}});
  }
  static void accept(const PageDriver& page, const Typist& typist) {
    ASSERT_TRUE(page.shows(u"Incoming call"_s));
    typist.pause();
    page.click(u"Accept"_s);
  }
  bool arrivesAt(const QString& place) {
    return waitUntil([&] { return guest.read(providers::appRouterProvider)->location() == place; });
  }

  Standin service;
  kit::Container host{ownDevices()};
  kit::Container guest{ownDevices()};
};

TEST_F(Journey, AGuestFollowsALinkAndIsLetIn) {
  const Typist typist;
  const QString meeting = meetingCalled(u"Office hours"_s);
  PageDriver page(guest, {1280, 800});
  follow(meeting);
  // The keyboard waits where his name belongs, and nothing is wrong yet.
  ASSERT_TRUE(page.shows(u"Enter your display name"_s));
  ASSERT_TRUE(waitUntil([&] { return page.focusedText().isEmpty(); }));
  EXPECT_FALSE(page.find(u"Please enter your name"_s));
  page.type(u"Lena"_s);
  page.press(Qt::Key_Return);
  ASSERT_TRUE(page.shows(u"Audio & Video Settings"_s));
  QTest::keyClick(&page.window(), Qt::Key_Return);  // once more, before she has seen this
  EXPECT_TRUE(arrivesAt(u"/room/"_s + meeting + u"/preview"_s));
  typist.pause();
  page.click(u"Join"_s);
  ASSERT_TRUE(page.shows(u"Waiting to be admitted"_s));
  page.press(Qt::Key_Escape);  // must not cost her place

  const auto repository = host.read(data::meetingRepositoryProvider);
  QString lena;
  ASSERT_TRUE(waitUntil([&] {
    for (const auto& person : await(repository->getWaitingRoomList(meeting, {})))
      if (kit::textMember(person, "participantName") == u"Lena"_s)
        lena = *kit::textMember(person, "participantKey");
    return !lena.isEmpty();
  }));
  await(repository->admitWaitingParticipant(meeting, lena, {}));
  EXPECT_TRUE(arrivesAt(u"/room/"_s + meeting));
}

// In half of a screen "Leave" stands where "Join" was.
TEST_F(Journey, WhoPressesJoinTwiceKeepsHisPlace) {
  const Typist typist;
  signIn();
  PageDriver page(guest, {768, 800});
  const QString preview = u"/room/"_s + meetingCalled(u"Office hours"_s) + u"/preview"_s;
  for (const bool isSlow : {false, true}) {
    guest.read(providers::appRouterProvider)->go(preview);
    ASSERT_TRUE(page.shows(u"Your camera is turned off"_s));
    typist.pause();
    const auto* const join = page.find(u"Join"_s);
    const QPoint place = join->mapToScene({join->width() / 2, 0}).toPoint();
    clickAt(page.window(), place);
    ASSERT_TRUE(page.shows(u"Waiting to be admitted"_s));
    // He presses as the page comes at last, or sees it for a second.
    if (isSlow)
      QTest::lastMouseTimestamp += 3000;
    else
      typist.pause();
    clickAt(page.window(), place);
    rest();
    EXPECT_TRUE(page.find(u"Waiting to be admitted"_s)) << isSlow;
  }
}

// Whoever comes back to a meeting has "Join" where the preview has its microphone.
TEST_F(Journey, WhoPressesJoinTwiceIsNotHeard) {
  signIn();
  PageDriver page(guest, {768, 800});
  const QString meeting = meetingCalled(u"Office hours"_s);
  const auto microphone = [&] {
    page.shows(u"Microphone"_s);
    rest();
    return page.find(u"Microphone"_s);
  };
  guest.read(providers::appRouterProvider)->go(u"/room/"_s + meeting + u"/preview"_s);
  ASSERT_TRUE(microphone());
  const QPoint place = microphone()->mapToScene({9, microphone()->height() - 6}).toPoint();
  guest.read(providers::appRouterProvider)->go(u"/join/"_s + meeting + u"?rejoin=1"_s);
  ASSERT_TRUE(page.shows(u"Join Meeting"_s));
  ASSERT_TRUE(waitUntil([&] { return !page.find(u"Meeting Password"_s); }));
  rest();
  clickAt(page.window(), place);
  ASSERT_TRUE(microphone());
  clickAt(page.window(), place);
  rest();
  const auto client = guest.read(services::mediaClientProvider);
  EXPECT_EQ(static_cast<media::FakeMediaClient&>(*client).capturing(media::TrackKind::audio), 0);
}

TEST_F(Journey, AGuestTypesTheNumberAndThenHisName) {
  PageDriver page(guest, {1280, 800});
  guest.read(providers::appRouterProvider)->go(u"/guest-join"_s);
  ASSERT_TRUE(page.shows(u"Enter your display name"_s));
  page.type(u"7311400025"_s);
  page.press(Qt::Key_Tab);
  page.type(u"Lena Berg"_s);
  EXPECT_EQ(page.focusedText(), u"Lena Berg"_s);
  QTest::keyClick(&page.window(), Qt::Key_Tab, Qt::ShiftModifier);
  EXPECT_EQ(page.focusedText(), u"Scan QR code"_s);
}

TEST_F(Journey, WhoComesTooEarlyIsTakenAlongWhenTheHostStarts) {
  const QString meeting = meetingCalled(u"Weekly catch-up"_s);
  guest.read(services::storageServiceProvider)->setString(u"guest_display_name"_s, u"Lena"_s);
  PageDriver page(guest, {1280, 800});
  follow(meeting);
  ASSERT_TRUE(page.shows(u"Audio & Video Settings"_s));
  page.click(u"Join"_s);
  ASSERT_TRUE(page.shows(u"Meeting hasn't started yet"_s));
  await(host.read(data::meetingRepositoryProvider)->startMeeting(meeting));
  EXPECT_TRUE(arrivesAt(u"/room/"_s + meeting));
}

TEST_F(Journey, TheHostStartsHisMeetingFromALink) {
  const QString meeting = meetingCalled(u"Weekly catch-up"_s);
  await(guest.holder(providers::authNotifierProvider)->login(u"demo@example.com"_s, u"palvora1"_s));
  PageDriver page(guest, {420, 800});
  follow(meeting);
  ASSERT_TRUE(page.shows(u"Your camera is turned off"_s));
  page.press(Qt::Key_Return);
  EXPECT_TRUE(arrivesAt(u"/room/"_s + meeting));
}

// Calls name a meeting by its public id.
TEST_F(Journey, LeadsToTheSameMeetingFromEachOfItsIds) {
  const QString meeting = meetingCalled(u"Weekly catch-up"_s);
  await(guest.holder(providers::authNotifierProvider)->login(u"demo@example.com"_s, u"palvora1"_s));
  PageDriver page(guest, {420, 800});
  guest.read(providers::appRouterProvider)->go(u"/room/7311400025/preview"_s);
  ASSERT_TRUE(page.shows(u"Your camera is turned off"_s));
  page.press(Qt::Key_Return);
  EXPECT_TRUE(arrivesAt(u"/room/"_s + meeting));
  // The room knows by it which links lead to itself.
  EXPECT_EQ(guest.read(providers::joinValuesProvider(meeting)).seriesId, u"7311400025"_s);
}

TEST_F(Journey, OpeningTheLinkAgainTriesAgain) {
  const QString meeting = meetingCalled(u"Weekly catch-up"_s);
  guest.read(services::storageServiceProvider)->setString(u"guest_display_name"_s, u"Lena"_s);
  service.post(u"/faults"_s, {{"path", "/meetings/public/*"}, {"status", 503}});
  PageDriver page(guest, {1280, 800});
  follow(meeting);
  ASSERT_TRUE(
      page.shows(u"Couldn't reach the meeting service. Check your connection and try again."_s));
  follow(meeting + u"?from=mail"_s);  // the very same link counts once within some seconds
  EXPECT_TRUE(arrivesAt(u"/room/"_s + meeting + u"/preview"_s));
}

TEST_F(Journey, ACallIsAnsweredByNobodyWhoOnlyTypes) {
  const Typist typist;
  const QString meeting = meetingCalled(u"Weekly catch-up"_s);
  const auto router = host.read(providers::appRouterProvider);
  PageDriver page(host, {1280, 800});
  router->go(u"/join/unknown"_s);
  ASSERT_TRUE(page.shows(u"Meeting ID or Link"_s));
  typist.pause();
  host.holder(providers::webSocketNotifierProvider)->connect().detach();
  ASSERT_TRUE(
      waitUntil([&] { return host.read(providers::webSocketNotifierProvider).isConnected(); }));
  service.post(u"/meetings/"_s + meeting + u"/ring"_s, {{"user", "demo"}, {"seconds", 600}});
  ASSERT_TRUE(page.shows(u"Incoming call"_s));
  rest();
  page.type(u"my meeting "_s);
  page.press(Qt::Key_Return);
  page.type(u"7"_s);
  page.press(Qt::Key_Tab);
  page.type(u" with a passcode "_s);
  typist.pause();
  EXPECT_TRUE(page.find(u"Incoming call"_s));

  // An answer that is refused can be given again.
  service.post(u"/faults"_s, {{"path", "/meetings/rings/*"}, {"status", 409}, {"times", 1}});
  page.click(u"Accept"_s);
  EXPECT_TRUE(page.shows(u"Couldn't answer the call."_s));
  EXPECT_EQ(router->location(), u"/join/unknown"_s);
  ASSERT_TRUE(waitUntil([&] { return host.read(providers::ringProvider).has_value(); }));
  typist.pause();
  page.click(u"Accept"_s);
  EXPECT_TRUE(waitUntil([&] { return router->location().startsWith(u"/room/"_s); }));

  // The button that answered the last call does not answer the next one.
  service.post(u"/meetings/"_s + meeting + u"/ring"_s, {{"user", "demo"}, {"seconds", 600}});
  ASSERT_TRUE(page.shows(u"Incoming call"_s));
  typist.pause();
  page.press(Qt::Key_Space);
  rest();
  EXPECT_TRUE(page.find(u"Incoming call"_s));

  // Who is signed out from elsewhere sees that, and no call.
  host.set(core::sessionRevokedProvider, true);
  EXPECT_TRUE(waitUntil([&] { return !page.find(u"Incoming call"_s); }));
}

TEST_F(Journey, WhoeverIsCalledWhileHeWaitsKeepsHisPlace) {
  const Typist typist;
  const QString meeting = meetingCalled(u"Weekly catch-up"_s);
  service.post(u"/meetings/"_s + meeting, {{"waitingRoomEnabled", true}, {"ringAtStart", true}});
  const auto repository = host.read(data::meetingRepositoryProvider);
  signIn();
  PageDriver page(guest, {1280, 800});
  follow(meeting);
  ASSERT_TRUE(page.shows(u"Audio & Video Settings"_s));
  typist.pause();
  page.click(u"Join"_s);
  ASSERT_TRUE(page.shows(u"Meeting hasn't started yet"_s));
  typist.pause();
  page.press(Qt::Key_Return);
  rest();
  ASSERT_TRUE(page.find(u"Meeting hasn't started yet"_s)) << "he goes on waiting";

  await(repository->startMeeting(meeting));
  accept(page, typist);
  const auto answered = [&] {
    const auto waiting = await(repository->getWaitingRoomList(meeting, {}));
    return waiting.size() == 1 && kit::boolMember(waiting[0], "answeredRing") == true;
  };
  EXPECT_TRUE(waitUntil(answered));
  EXPECT_TRUE(arrivesAt(u"/room/"_s + meeting + u"/waiting"_s));
  EXPECT_FALSE(kit::toJsonText(service.get(u"/requests"_s)).contains("/waiting-room/leave"));

  const QString key = u"u:"_s + guest.read(providers::authNotifierProvider).user()->id;
  await(repository->denyWaitingParticipant(meeting, key, {}));
  ASSERT_TRUE(page.shows(u"Access denied"_s));
  call(meeting);
  accept(page, typist);
  EXPECT_TRUE(page.shows(u"Audio & Video Settings"_s)) << "nobody waits any more";
}

TEST_F(Journey, WhoeverIsCalledInThePreviewKeepsWhatHeHasChosenThere) {
  const Typist typist;
  const QString meeting = meetingCalled(u"Weekly catch-up"_s);
  signIn();
  PageDriver page(guest, {1280, 800});
  follow(meeting);
  ASSERT_TRUE(page.shows(u"Audio & Video Settings"_s));
  const QPointer preview = page.find(u"Audio & Video Settings"_s);
  call(meeting);
  accept(page, typist);
  ASSERT_TRUE(waitUntil([&] { return !page.find(u"Incoming call"_s); }));
  rest();
  EXPECT_TRUE(preview);
}

TEST_F(Journey, AGuestFindsTheMeetingsHeWasIn) {
  PageDriver page(guest, {1280, 800});
  guest.read(providers::appRouterProvider)->go(u"/guest-join"_s);
  ASSERT_TRUE(page.shows(u"Meeting ID or Link"_s));
  EXPECT_FALSE(page.find(u"Recent Meetings"_s));
  guest.holder(providers::recentMeetingsNotifierProvider)
      ->add({.meetingUuid = u"m1"_s, .publicJoinId = u"123456"_s, .title = u"Stand-up"_s});
  ASSERT_TRUE(page.shows(u"Recent Meetings"_s));
  page.click(u"Enter meeting ID or link"_s);
  ASSERT_TRUE(page.shows(u"Stand-up"_s));
  page.type(u"9"_s);
  ASSERT_TRUE(waitUntil([&] { return !page.find(u"Stand-up"_s); }));
  page.press(Qt::Key_Backspace);
  ASSERT_TRUE(page.shows(u"Stand-up"_s)) << "what did not fit is taken back";
  page.click(u"Stand-up"_s);
  EXPECT_EQ(page.focusedText(), u"123456"_s);
  page.click(u"Recent Meetings"_s);
  EXPECT_TRUE(arrivesAt(u"/recent-meetings"_s));
}

}  // namespace

// Events that somebody does not hear while his line to the service is dead.
#include "l10n/localization.h"
#include "person_on_page.h"
#include "providers/meetings/meeting_details.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/recording/recorders.h"
#include "providers/rights/own_place.h"
#include "providers/room_session/hand_raise.h"
#include "providers/room_session/waiting_list.h"
#include "providers/signals/co_hosts.h"

using namespace room_page_test;

namespace {

TEST(Gaps, WhatHappenedMeanwhileIsLearnedWithTheNextConnection) {
  if (const auto reason = room_test::whyNoMedia(); !reason.empty()) GTEST_SKIP() << reason;
  testing_kit::Standin service;
  PersonOnPage ada, ines, yuki, ben;
  ada.signIn(u"demo@example.com"_s);
  ines.signIn(u"ines@example.com"_s);
  yuki.signIn(u"yuki@example.com"_s);
  const QString meeting = ada.meetingNamed(u"Office hours"_s);
  service.post(u"/meetings/"_s + meeting, {{"waitingRoomEnabled", false}});
  const auto hands = [](const PersonOnPage& person) {
    return person.container.read(raisedHandsProvider);
  };
  // Also tells that the line stands.
  const auto raiseOrLower = [&](const PersonOnPage& person) {
    const auto isUp = [&] { return hands(person).contains(person.identity()); };
    bool before = false;
    const auto toggles = [&] {
      if (!person.state().isConnected()) return false;
      before = isUp();
      return toggleHand(person.container, meeting);
    };
    return testing_kit::waitUntil(toggles) &&
           testing_kit::waitUntil([&] { return isUp() != before; });
  };
  for (auto* const person : {&ada, &ines, &yuki}) person->open(meeting);
  ASSERT_TRUE(raiseOrLower(ada));
  ASSERT_TRUE(raiseOrLower(ada));
  ASSERT_TRUE(raiseOrLower(yuki));
  ASSERT_TRUE(testing_kit::waitUntil([&] { return hands(ada).contains(yuki.identity()); }));

  bool isBack = false;  // her program notices the silence by itself, in time
  const auto line = ada.container.subscribe(webSocketNotifierProvider,
                                            withEachConnection([&] { isBack = true; }));
  service.post(u"/channel"_s, {{"silent", true}, {"user", "demo"}});
  ASSERT_TRUE(raiseOrLower(ines));
  ASSERT_TRUE(raiseOrLower(yuki));
  const auto asAda = ada.container.read(data::meetingRepositoryProvider);
  const auto asInes = ines.container.read(data::meetingRepositoryProvider);
  const QString canonicalId = ines.container.read(ownPlaceProvider).canonicalId;
  await(asAda->grantCoHost(meeting, canonicalId, ines.identity(), u"Ines"_s));
  await(asAda->setChatPermission(meeting, u"HOSTS_ONLY"_s, ada.state().chatToken()));
  await(asInes->startLocalRecording(meeting, ines.identity(), u"Ines"_s, ines.state().chatToken()));
  await(ben.container.read(data::meetingRepositoryProvider)
            ->requestWaitingRoomEntry(meeting, u"Ben"_s, u"ben"_s));
  const auto learned = [&] {
    const auto& values = ada.container;
    const auto details = meetingOf(values.read(meetingDetailsNotifierProvider(meeting)));
    const auto waiting = values.read(waitingRoomParticipantsNotifierProvider).participants;
    return QList<bool>{
        hands(ada).contains(ines.identity()),
        !hands(ada).contains(yuki.identity()),
        values.read(coHostProvider).contains(ines.identity()),
        values.read(recordedOnDeviceProvider),
        std::ranges::count(waiting, u"Ben"_s, &WaitingParticipant::participantName) == 1,
        details && details->chatPermission == u"HOSTS_ONLY"};
  };
  // Hands are also told over the media room.
  ASSERT_TRUE(testing_kit::waitUntil([&] { return learned().first(2) == QList<bool>(2, true); }));
  ASSERT_TRUE(isBack || !learned().sliced(2).contains(true)) << testing::PrintToString(learned());

  service.post(u"/channel"_s, {{"drop", true}, {"user", "demo"}});
  EXPECT_TRUE(testing_kit::waitUntil([&] { return !learned().contains(false); }))
      << testing::PrintToString(learned());
  EXPECT_TRUE(std::ranges::count(ada.screen.notices, u"Recording is on"_s, &RoomNotice::text));
  EXPECT_EQ(ines.screen.toasts.count(l10n::texts().room_youAreCoHost()), 1) << "once is enough";

  // Who comes later does not know of the hand either.
  PersonOnPage late;
  late.signIn(u"farid@example.com"_s);
  late.open(meeting);
  EXPECT_TRUE(testing_kit::waitUntil([&] { return hands(late) == hands(ines); }));
  // Another program of hers comes in her place, as after a crash.
  ASSERT_TRUE(hands(late).contains(ines.identity()));
  PersonOnPage again;
  again.signIn(u"ines@example.com"_s);
  again.open(meeting);
  EXPECT_TRUE(testing_kit::waitUntil([&] { return hands(late).isEmpty(); }));
}

// The media room closes before the service says why.
TEST(Gaps, AnEndIsToldWithItsReason) {
  if (const auto reason = room_test::whyNoMedia(); !reason.empty()) GTEST_SKIP() << reason;
  testing_kit::Standin service;
  PersonOnPage ada;
  ada.signIn(u"demo@example.com"_s);
  const QString meeting = ada.meetingNamed(u"Office hours"_s);
  ada.open(meeting);
  ASSERT_TRUE(testing_kit::waitUntil([&] {
    return ada.state().isConnected() && ada.container.read(webSocketNotifierProvider).isConnected();
  }));
  service.post(u"/meetings/"_s + meeting, {{"running", false}, {"reason", "DURATION_EXPIRED"}});
  ASSERT_TRUE(testing_kit::waitUntil([&] { return !ada.screen.toasts.isEmpty(); }));
  EXPECT_EQ(ada.screen.toasts.last(), l10n::texts().room_meetingEndedTimeUp());
}

}  // namespace

// Two people in one meeting of the stand-in service, with its real media server.
#include "providers/joining/join_values.h"
#include "providers/joining/waiting_room.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/room_session/person.h"
#include "providers/room_session/waiting_list.h"

using namespace room_test;

namespace {

// The guest waits at the door until the host opens it.
void letIn(Person& host, Person& guest, const QString& meeting) {
  const auto open = host.container.keep(waitingRoomParticipantsNotifierProvider);
  const auto list = host.container.holder(waitingRoomParticipantsNotifierProvider);
  const auto waiting = guest.container.keep(waitingRoomNotifierProvider);
  const auto door = guest.container.holder(waitingRoomNotifierProvider);
  guest.container.set(joinValuesProvider(meeting), {.guestName = u"Ben"_s});
  await(list->start(meeting));
  host.container.holder(webSocketNotifierProvider)->connect({.meetingId = meeting}).detach();
  ASSERT_TRUE(
      waitUntil([&] { return host.container.read(webSocketNotifierProvider).isConnected(); }));

  await(door->requestJoin(meeting));
  EXPECT_TRUE(door->state().isWaiting());
  const auto ben = [&]() -> const WaitingParticipant* {
    const auto& people = list->state().participants;
    const auto found = std::ranges::find(people, u"Ben"_s, &WaitingParticipant::participantName);
    return found == people.end() ? nullptr : &*found;
  };
  ASSERT_TRUE(waitUntil([&] { return ben() != nullptr; }));
  await(list->admit(ben()->participantKey));
  EXPECT_TRUE(waitUntil([&] { return door->state().isAdmitted(); }));
}

TEST(Journey, AGuestIsLetInAndLaterRemoved) {
  if (const auto reason = whyNoMedia(); !reason.empty()) GTEST_SKIP() << reason;
  Standin service;
  Person host;
  host.signIn(u"demo@example.com"_s);
  const QString meeting = host.meetingNamed(u"Office hours"_s);

  host.join(meeting, u"Ada"_s);
  Person guest;
  await(guest.session->connect(meeting, u"Ben"_s, std::nullopt));
  EXPECT_EQ(endOf(guest.state()), u"waiting_room_required"_s);
  letIn(host, guest, meeting);
  guest.join(meeting, u"Ben"_s);
  EXPECT_TRUE(waitUntil([&] { return host.seen() == QStringList{u"Ada"_s, u"Ben"_s}; }));
  await(guest.session->updateDisplayName(u"Benno"_s));
  EXPECT_TRUE(waitUntil([&] { return host.seen().contains(u"Benno"_s); }));

  const auto repository = host.container.read(data::meetingRepositoryProvider);
  await(repository->kickParticipant(meeting, guest.identity(), {}));
  EXPECT_TRUE(waitUntil([&] { return guest.state().isError(); }));
  EXPECT_EQ(endOf(guest.state()), u"removed_from_meeting_by_host"_s);
  EXPECT_TRUE(waitUntil([&] { return host.seen().size() == 1; }));
  await(guest.session->reconnectToLastMeeting());
  EXPECT_EQ(endOf(guest.state()), u"removed_from_meeting_by_host"_s);
}

}  // namespace

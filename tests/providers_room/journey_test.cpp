// Two people in one meeting of the stand-in service, with its real media server.
#include "data/repositories/meeting_repository.h"
#include "media/media_server.h"
#include "providers/auth_notifier.h"
#include "providers/room_notifier.h"
#include "providers/room_values.h"
#include "providers/waiting_list.h"
#include "providers/waiting_room.h"
#include "providers/websocket_provider.h"
#include "testing/standin.h"
#include "testing/testing.h"

using namespace providers;
using namespace testing_kit;
using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace {

struct Person {
  ~Person() { await(session->disconnect()); }

  void join(const QString& meeting, const QString& name) {
    await(session->connect(meeting, name, std::nullopt), 40s);
    ASSERT_TRUE(state().isConnected()) << state().toText().toStdString();
  }
  RoomState state() const { return container.read(roomNotifierProvider); }
  QStringList seen() const {
    QStringList names;
    for (const auto& one : state().participants()) names += one.name;
    return names;
  }

  kit::Container container{
      {kit::overrideWith(services::storageServiceProvider,
                         [](kit::Ref) { return services::StorageService::inMemory(); }),
       kit::overrideWith(services::mediaClientProvider, [](kit::Ref) {
         return media::createMediaClient(media::DeviceSet::synthetic);
       })}};
  kit::Subscription open = container.keep(roomNotifierProvider);
  std::shared_ptr<RoomNotifier> session = container.holder(roomNotifierProvider);
};

// The guest waits at the door until the host opens it.
void letIn(Person& host, Person& guest, const QString& meeting) {
  const auto open = host.container.keep(waitingRoomParticipantsNotifierProvider);
  const auto list = host.container.holder(waitingRoomParticipantsNotifierProvider);
  const auto waiting = guest.container.keep(waitingRoomNotifierProvider);
  const auto door = guest.container.holder(waitingRoomNotifierProvider);
  guest.container.set(guestDisplayNameProvider, u"Ben"_s);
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
  const QString missing = media::createMediaClient()->unavailableReason();
  if (!missing.isEmpty()) GTEST_SKIP() << missing.toStdString();
  if (!media_test::ensureAddress())
    GTEST_SKIP() << "only a loopback interface here, and no permission to add another address";

  Standin service;
  Person host;
  await(host.container.holder(authNotifierProvider)->login(u"demo@example.com"_s, u"palvora1"_s));
  const auto repository = host.container.read(data::meetingRepositoryProvider);
  const auto meetings = await(repository->getMeetings());
  const auto running =
      std::ranges::find(meetings, u"Office hours"_s, &data::MeetingResponse::title);
  ASSERT_NE(running, meetings.end());

  host.join(running->meetingUuid, u"Ada"_s);
  Person guest;
  await(guest.session->connect(running->meetingUuid, u"Ben"_s, std::nullopt));
  EXPECT_EQ(guest.state().errorMessage(), u"waiting_room_required"_s);
  letIn(host, guest, running->meetingUuid);
  guest.join(running->meetingUuid, u"Ben"_s);
  EXPECT_TRUE(waitUntil([&] { return host.seen() == QStringList{u"Ada"_s, u"Ben"_s}; }));
  await(guest.session->updateDisplayName(u"Benno"_s));
  EXPECT_TRUE(waitUntil([&] { return host.seen().contains(u"Benno"_s); }));

  await(repository->kickParticipant(running->meetingUuid,
                                    guest.state().localParticipant()->identity, {}));
  EXPECT_TRUE(waitUntil([&] { return guest.state().isError(); }));
  EXPECT_EQ(guest.state().errorMessage(), u"removed_from_meeting_by_host"_s);
  EXPECT_TRUE(waitUntil([&] { return host.seen().size() == 1; }));
  await(guest.session->reconnectToLastMeeting());
  EXPECT_EQ(guest.state().errorMessage(), u"removed_from_meeting_by_host"_s);
}

}  // namespace

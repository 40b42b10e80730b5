#include "providers/meetings/meeting_order.h"

#include "testing/testing.h"

using namespace providers;
using namespace std::chrono_literals;
using namespace Qt::StringLiterals;
using data::MeetingModel;
using data::MeetingStatus;

namespace {

const kit::Instant now = *kit::Instant::parse(u"2026-03-01T12:00:00Z"_s);

MeetingModel meeting(const QString& id, kit::Duration start) {
  MeetingModel made;
  made.meetingUuid = id;
  made.scheduledStartTime = now + start;
  made.scheduledEndTime = made.scheduledStartTime + 1h;
  return made;
}

MeetingModel standingRoom(const QString& id, kit::Duration next, MeetingStatus status) {
  auto made = meeting(id, -240h);
  made.isRecurringRoom = true;
  made.nextOccurrence = now + next;
  made.status = status;
  return made;
}

QString idsOf(const QList<MeetingModel>& meetings) {
  QString ids;
  for (const auto& one : meetings) ids += one.meetingUuid;
  return ids;
}

QString sorted(QList<MeetingModel> meetings,
               bool (*before)(const MeetingModel&, const MeetingModel&)) {
  std::ranges::sort(meetings, before);
  return idsOf(meetings);
}

TEST(MeetingOrder, ThoseThatBeginTogetherStandAsTheyWereMade) {
  auto a = meeting(u"a"_s, 1h), b = meeting(u"b"_s, 1h), c = meeting(u"c"_s, 1h);
  b.createdAt = now;
  const auto early = meeting(u"e"_s, 0h), late = meeting(u"l"_s, 2h);
  EXPECT_EQ(sorted({late, c, a, b, early}, startsEarlier), u"ebacl"_s);
  EXPECT_EQ(sorted({late, c, a, b, early}, startsLater), u"lbace"_s);

  auto room = standingRoom(u"r"_s, 3h, MeetingStatus::scheduled);
  EXPECT_EQ(sorted({room, late}, startsEarlier), u"lr"_s);
  room.sessionStartedAt = now;
  EXPECT_EQ(sorted({room, late}, startsEarlier), u"rl"_s);
}

TEST(MeetingOrder, TheHomePageShowsWhatRunsThenWhatComesThenWhatIsOverdue) {
  auto personal = meeting(u"p"_s, 1h), ended = meeting(u"x"_s, 1h);
  personal.isPersonal = true;
  ended.status = MeetingStatus::ended;
  const QList all{meeting(u"o"_s, -30min),
                  meeting(u"2"_s, 2h),
                  personal,
                  ended,
                  standingRoom(u"L"_s, -10min, MeetingStatus::started),
                  meeting(u"1"_s, 1h)};
  EXPECT_EQ(idsOf(homeUpcomingMeetings(all, now)), u"L12o"_s);
  EXPECT_EQ(idsOf(homeUpcomingMeetings(all + all, now)), u"LL112"_s);
}

}  // namespace

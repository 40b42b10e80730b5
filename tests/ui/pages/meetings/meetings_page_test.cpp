#include "providers/meetings/meetings_service.h"
#include "providers/meetings/rooms_page_choices.h"
#include "ui/home_actions/home_actions.h"
#include "ui/pages/auth/page_driver.h"
#include "ui/pages/meetings/meetings_model.h"

using namespace testing_kit;
using namespace Qt::StringLiterals;
using namespace std::chrono_literals;
using kit::Json;

namespace {

const QSize wide(1280, 800);
const QSize narrow(420, 800);

class MeetingsPage : public meetings_test::Meetings {
 protected:
  void SetUp() override { meetings = Json::array({meeting("soon", 40), meeting("later", 3 * 60)}); }
};

TEST_F(MeetingsPage, NeverShowsMeetingsToComeAmongPastOnes) {
  open(u"/meetings"_s);
  PageDriver page(container, wide);
  ASSERT_TRUE(page.shows(u"Meeting later"_s));
  // While they are on their way…
  service->gate.emplace();
  page.click(u"Previous"_s);
  EXPECT_TRUE(waitUntil([&] { return !page.find(u"Meeting later"_s); }));
  // …and when they do not come.
  broken += u"/meetings/previous-sessions"_s;
  std::exchange(service->gate, std::nullopt)->complete();
  EXPECT_TRUE(page.shows(u"Retry"_s));
  EXPECT_FALSE(page.find(u"Meeting later"_s));

  broken.clear();
  auto held = meeting("held", -24 * 60, "ENDED");
  held.update({{"sessionId", 7}, {"sessionStartedAt", at(-24 * 60)}});
  past += held;
  page.click(u"Retry"_s);
  EXPECT_TRUE(page.shows(u"Meeting held"_s));
}

TEST_F(MeetingsPage, KeepsItsRowsWhenTheyCannotBeLoadedAgain) {
  open(u"/meetings"_s);
  PageDriver page(container, wide);
  ASSERT_TRUE(page.shows(u"Meeting soon"_s));
  broken += u"/meetings/host/my-meetings"_s;
  const int asked = service->count(u"/meetings/host/my-meetings"_s);
  page.click(u"Search"_s);
  ASSERT_TRUE(waitUntil([&] { return service->count(u"/meetings/host/my-meetings"_s) > asked; }));
  rest();
  EXPECT_TRUE(page.find(u"Meeting soon"_s));
  EXPECT_FALSE(page.find(u"Retry"_s));
}

int countOf(const QString& text, const QQuickItem* item) {
  int found = item->isVisible() && item->property("text") == text;
  for (const auto* child : item->childItems()) found += countOf(text, child);
  return found;
}

TEST_F(MeetingsPage, EachHeadingStandsOnceAndWhatOtherPagesChooseIsShown) {
  auto room = meeting("room", -30 * 24 * 60);
  room.update({{"isRecurringRoom", true}, {"noFixedTime", true}});
  meetings += room;
  meetings += meeting("far", 5 * 24 * 60);
  auto held = meeting("held", -24 * 60, "ENDED");
  held.update({{"sessionId", 7}, {"sessionStartedAt", at(-24 * 60)}});
  past += held;
  open(u"/meetings"_s);
  PageDriver page(container, wide);
  ASSERT_TRUE(page.shows(u"Meeting room"_s));
  EXPECT_TRUE(waitUntil([&] { return countOf(u"Others"_s, page.window().contentItem()) == 1; }));

  page.click(u"Previous"_s);
  ASSERT_TRUE(page.shows(u"Meeting held"_s));
  ui::HomeActions home;
  home.startWith(container);
  home.openRecordings();
  EXPECT_TRUE(waitUntil([&] { return !page.find(u"Meeting held"_s); }));
}

TEST_F(MeetingsPage, EachListBeginsAtItsTop) {
  for (int i = 1; i <= 30; ++i) {
    meetings += meeting("next " + std::to_string(i), i * 24 * 60);
    auto held = meeting("last " + std::to_string(i), -i * 24 * 60, "ENDED");
    held.update({{"sessionId", i}, {"sessionStartedAt", at(-i * 24 * 60)}});
    past += held;
  }
  open(u"/meetings"_s);
  PageDriver page(container, wide);
  const auto list = [&](const QString& shown) {
    auto* item = page.find(shown);
    while (item && !item->property("atYBeginning").isValid()) item = item->parentItem();
    return item;
  };
  QString shown = u"Meeting soon"_s;
  for (const auto& [tab, first] : {std::pair(u"Previous"_s, u"Meeting last 1"_s),
                                   {u"Upcoming"_s, u"Meeting soon"_s},
                                   {u"Previous"_s, u"Meeting last 1"_s}}) {
    ASSERT_TRUE(page.shows(shown));
    list(shown)->setProperty("contentY", 700);
    page.click(tab);
    ASSERT_TRUE(page.shows(first));
    rest();
    EXPECT_TRUE(list(first)->property("atYBeginning").toBool()) << tab.toStdString();
    EXPECT_EQ(list(first)->property("contentY"), list(first)->property("originY"));
    shown = first;
  }
}

TEST_F(MeetingsPage, TheDaysChangeAtMidnight) {
  const QDateTime now = clock->now().toLocal().toDateTime();
  const std::chrono::seconds toMidnight(now.secsTo(now.date().addDays(1).startOfDay()));
  clock->advance(toMidnight - 5min);
  meetings = Json::array({meeting("next", 8 * 60)});
  open(u"/meetings"_s);
  PageDriver page(container, wide);
  ASSERT_TRUE(page.shows(u"Tomorrow"_s));
  EXPECT_FALSE(page.find(u"Today"_s));
  clock->advance(6min);
  EXPECT_TRUE(page.shows(u"Today"_s));
  EXPECT_TRUE(waitUntil([&] { return !page.find(u"Tomorrow"_s); }));
}

TEST_F(MeetingsPage, OneThatWasDeletedElsewhereGoesWhenItCannotBeStarted) {
  open(u"/meetings"_s);
  PageDriver page(container, narrow);
  ASSERT_TRUE(page.shows(u"Meeting soon"_s));
  meetings.erase(0);
  // Half an hour before its time nobody is asked whether he is sure; this one begins later.
  page.click(u"Start"_s);
  ASSERT_TRUE(page.shows(u"Start meeting early?"_s));
  page.press(Qt::Key_Return);
  EXPECT_TRUE(waitUntil([&] { return !page.find(u"Meeting soon"_s); }));
  EXPECT_TRUE(page.shows(u"Could not start the meeting"_s));
  EXPECT_TRUE(page.find(u"Meeting later"_s));
}

TEST_F(MeetingsPage, OneClickOnAWideListDoesNotStartNextWeeksMeeting) {
  meetings = Json::array({meeting("far", 7 * 24 * 60)});
  open(u"/meetings"_s);
  PageDriver page(container, wide);
  page.click(u"Start meeting"_s);
  EXPECT_TRUE(page.shows(u"Start meeting early?"_s));
  EXPECT_EQ(service->count(u"/meetings/far/start"_s), 0);
}

TEST_F(MeetingsPage, ASessionThatRunsIsNotMeasuredByAPlanThatIsLongOver) {
  auto room = meeting("room", -30 * 24 * 60, "STARTED");
  room.update({{"isPersonal", true}, {"sessionId", 8}, {"sessionStartedAt", at(-10)}});
  past += room;
  open(u"/meetings"_s);
  PageDriver page(container, wide);
  page.click(u"Previous"_s);
  ASSERT_TRUE(page.shows(u"Still running"_s));
  EXPECT_FALSE(page.find(u"Duration"_s));
}

TEST_F(MeetingsPage, TheFirstRecordingThatIsThereIsFetched) {
  auto held = meeting("held", -24 * 60, "ENDED");
  held.update({{"sessionId", 7}, {"sessionStartedAt", at(-24 * 60)}, {"hasRecording", true}});
  past += held;
  const QString recordings = u"/meetings/held/livekit/recording"_s;
  answers[recordings] = {{"recordings",
                          {{{"id", 1}, {"sessionId", 7}, {"status", "FAILED"}},
                           {{"id", 2}, {"sessionId", 7}, {"available", true}},
                           {{"id", 3}, {"sessionId", 7}, {"available", true}}}}};
  const QString file = recordings + u"/2/download"_s;
  broken += file;
  open(u"/meetings"_s);
  ui::MeetingsModel list;
  list.startWith(container);
  list.setTab(int(providers::MeetingRoomsTab::previous));
  ASSERT_TRUE(waitUntil([&] { return !list.shown().isEmpty(); }));
  list.download(list.shown()[u"rowKey"_s].toString());
  EXPECT_TRUE(waitUntil([&] { return service->count(file) == 1; }));
}

// It may have been ended by mistake, and begun again.
TEST_F(MeetingsPage, APastOneThatIsDeletedGoesWithAllItsDates) {
  for (const int session : {7, 8}) {
    auto held = meeting("held", -24 * 60, "ENDED");
    held.update({{"sessionId", session}, {"sessionStartedAt", at(-24 * 60 + session)}});
    past += held;
  }
  answers[u"/meetings/held"_s] = Json::object();
  open(u"/meetings"_s);
  PageDriver page(container, wide);
  page.click(u"Previous"_s);
  ASSERT_TRUE(page.shows(u"Meeting held"_s));
  // Those to come stay as they are.
  past.clear();
  page.click(u"More"_s);
  page.click(u"Delete Meeting"_s);
  EXPECT_TRUE(page.shows(l10n::texts().meeting_deleteSeriesConfirm()));
  page.click(u"Delete"_s);
  EXPECT_TRUE(page.shows(u"No previous meetings"_s));
}

// Its number stands in many invitations.
TEST_F(MeetingsPage, WhatWasHeldInTheOwnRoomDoesNotOfferToDeleteTheRoom) {
  auto room = meeting("room", -24 * 60);
  room.update({{"isPersonal", true}, {"canStart", true}, {"sessionId", 8}});
  past += room;
  open(u"/meetings"_s);
  PageDriver page(container, wide);
  page.click(u"Previous"_s);
  ASSERT_TRUE(page.shows(u"Meeting room"_s));
  page.click(u"More"_s);
  ASSERT_TRUE(page.shows(u"Edit Meeting"_s));
  EXPECT_FALSE(page.find(u"Delete Meeting"_s));
}

TEST_F(MeetingsPage, FindsWhatWasHeldBeforeTheSessionsThatCameFirst) {
  for (int day = 1; day <= 120; ++day) {
    auto held = meeting(std::to_string(day), -day * 24 * 60, "ENDED");
    held.update({{"sessionId", day}, {"sessionStartedAt", at(-day * 24 * 60)}});
    past += held;
  }
  open(u"/meetings"_s);
  PageDriver page(container, wide);
  page.click(u"Previous"_s);
  ASSERT_TRUE(page.shows(u"Meeting 1"_s));
  const QDate wanted = clock->now().toLocal().toDateTime().date().addDays(-110);
  container.set(providers::meetingRoomsRangeProvider, providers::DayRange{wanted, wanted});
  EXPECT_TRUE(page.shows(u"Meeting 110"_s));
  const QDate tooEarly = wanted.addYears(-1);
  container.set(providers::meetingRoomsRangeProvider, providers::DayRange{tooEarly, tooEarly});
  EXPECT_TRUE(page.shows(u"No meetings match these filters."_s));
}

}  // namespace

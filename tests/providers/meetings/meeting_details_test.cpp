#include "providers/meetings/meeting_details.h"

#include "data/repositories/meeting_repository.h"
#include "fake_service/fake_sender.h"
#include "providers/meetings/meeting_actions.h"
#include "providers/meetings/meetings_changed.h"
#include "testing/testing.h"

using namespace Qt::StringLiterals;
using fake_service::FakeSender;
using providers::MeetingWithPeople;
using testing_kit::await;
using testing_kit::waitUntil;

namespace {

kit::Json meeting(const char* status) {
  return {{"id", 1},
          {"meetingUuid", "m1"},
          {"title", "Standup"},
          {"hostUserId", 7},
          {"hostUsername", "ada"},
          {"meetingStatus", status},
          {"scheduledStartTime", "2026-01-01T10:00:00Z"},
          {"scheduledEndTime", "2026-01-01T11:00:00Z"}};
}

class Details : public testing::Test {
 protected:
  Details() {
    service->answer = [this](const core::HttpRequest& call) {
      if (!working) return FakeSender::json(500, kit::Json::object());
      if (call.path.endsWith(u"/participants")) return FakeSender::json(200, kit::Json::object());
      return FakeSender::json(200, meeting(call.method == "GET" ? "SCHEDULED" : "STARTED"));
    };
  }
  kit::AsyncValue<MeetingWithPeople> now() const {
    return container.read(providers::meetingDetailsNotifierProvider(u"m1"_s));
  }
  int changes() const { return container.read(providers::meetingsChangedProvider); }

  bool working = true;
  std::shared_ptr<FakeSender> service = std::make_shared<FakeSender>();
  kit::Container container{FakeSender::overrides(service)};
  kit::Subscription open = container.keep(providers::meetingDetailsNotifierProvider(u"m1"_s));
  std::shared_ptr<providers::MeetingDetailsNotifier> details =
      container.holder(providers::meetingDetailsNotifierProvider(u"m1"_s));
};

TEST_F(Details, NoFailureTakesAwayTheMeetingThatIsKnown) {
  ASSERT_TRUE(waitUntil([&] { return now().hasData(); })) << now().errorText().toStdString();
  working = false;
  await(details->loadMeetingDetails());
  EXPECT_TRUE(now().hasData() && now().hasError());

  EXPECT_FALSE(await(details->stopMeeting()));
  EXPECT_EQ(await(details->deleteMeeting()), u"Server error. Please try again later."_s);
  EXPECT_TRUE(now().hasData() && now().hasError());
  EXPECT_EQ(changes(), 0);

  working = true;
  EXPECT_TRUE(await(details->startMeeting()));
  EXPECT_FALSE(now().hasError());
  EXPECT_EQ(meetingOf(now())->status, data::MeetingStatus::started);
  EXPECT_EQ(changes(), 1);
}

TEST_F(Details, ANewPolicyChangesOnlyWhatItNames) {
  details->applyMediaPolicy({.audioOn = false});
  ASSERT_TRUE(waitUntil([&] { return now().hasData(); })) << now().errorText().toStdString();
  EXPECT_TRUE(meetingOf(now())->participantAudioOn);
  details->applyMediaPolicy({.audioOn = false});
  EXPECT_FALSE(meetingOf(now())->participantAudioOn);
  EXPECT_TRUE(meetingOf(now())->participantVideoOn);
}

TEST_F(Details, AChangeIsToldToTheListsAlsoWhenTheLastScreenHasClosed) {
  ASSERT_TRUE(waitUntil([&] { return now().hasData(); }));
  service->gate.emplace();
  auto stopping = details->stopMeeting();
  auto deleting = details->deleteMeeting();
  open.cancel();
  testing_kit::deliverEvents();
  service->gate->complete();
  EXPECT_TRUE(await(std::move(stopping)));
  EXPECT_EQ(await(std::move(deleting)), std::nullopt);
  EXPECT_EQ(changes(), 2);
  EXPECT_TRUE(waitUntil([&] { return !details->alive(); })) << "kept by nobody any more";
}

// It begins with reading the meeting.
TEST_F(Details, AChangeIsNotMadeInAnotherPersonsName) {
  ASSERT_TRUE(waitUntil([&] { return now().hasData(); }));
  const auto storage = container.read(services::storageServiceProvider);
  for (const bool isOver : {false, true}) {
    service->calls.clear();
    const auto gate = service->gate.emplace();
    auto changing = details->updateMeeting(data::MeetingUpdateRequest::of);
    if (isOver) await(storage->saveTokens(u"another"_s, u"another"_s));
    service->gate.reset();
    gate.complete();
    EXPECT_EQ(await(std::move(changing)), !isOver);
    EXPECT_EQ(service->calls.size(), isOver ? 1 : 2);
  }
}

TEST_F(Details, TheMeetingTellsWhatNoAnswerTold) {
  std::string status = "SCHEDULED";
  bool arrives = false;
  service->answer = [&](const core::HttpRequest& call) {
    if (call.method == "GET" && status.empty()) return FakeSender::json(404, kit::Json::object());
    if (call.method == "GET") return FakeSender::json(200, meeting(status.c_str()));
    if (arrives && call.method == "DELETE")
      status.clear();
    else if (arrives)
      status = call.path.endsWith(u"/start") ? "STARTED" : "ENDED";
    throw core::HttpFailure(core::Trouble::offline);
  };
  const auto actions = container.read(providers::meetingActionsProvider);
  EXPECT_FALSE(await(details->startMeeting()));
  EXPECT_ANY_THROW(await(actions->startMeeting(u"m1"_s)));
  EXPECT_TRUE(await(details->deleteMeeting()));
  arrives = true;
  EXPECT_TRUE(await(details->startMeeting()));
  EXPECT_EQ(await(actions->startMeeting(u"m1"_s)).status, data::MeetingStatus::started);
  EXPECT_TRUE(await(details->stopMeeting()));
  EXPECT_EQ(meetingOf(now())->status, data::MeetingStatus::ended);
  EXPECT_EQ(await(details->deleteMeeting()), std::nullopt);
}

TEST_F(Details, ARefusalCountsOnlyWhenTheMeetingIsNotAsItShouldBe) {
  for (const std::string status : {"STARTED", "SCHEDULED", "ENDED"}) {
    service->answer = [&](const core::HttpRequest& call) {
      return FakeSender::json(call.method == "GET" ? 200 : 409, meeting(status.c_str()));
    };
    EXPECT_EQ(await(details->startMeeting()), status == "STARTED");
    EXPECT_EQ(await(details->stopMeeting()), status != "STARTED");
    EXPECT_TRUE(await(details->deleteMeeting()));
  }
}

// Letters may have gone out although nobody was told.
TEST_F(Details, PeopleAreInvitedOnceHoweverManyAnswersAreLost) {
  const QString send = u"/meetings/m1/invitations/send"_s;
  kit::Json people = kit::Json::array();
  bool isSent = true;
  service->answer = [&](const core::HttpRequest& call) {
    if (call.path != send) return FakeSender::json(200, {{"participants", people}});
    for (const auto& email : std::get<kit::Json>(call.body)["emails"])
      if (isSent)
        people += {{"id", people.size()},
                   {"participantRole", "PARTICIPANT"},
                   {"invitationStatus", "INVITED"},
                   {"participantEmail", email}};
    throw core::HttpFailure(core::Trouble::offline);
  };
  const auto actions = container.read(providers::meetingActionsProvider);
  await(actions->sendInvitations({u"Bea@x.org"_s}, u"m1"_s));
  await(actions->sendInvitations({u"bea@x.org"_s, u"carl@x.org"_s}, u"m1"_s));
  await(actions->sendInvitations({u"carl@x.org"_s}, u"m1"_s));
  EXPECT_EQ(people.size(), 2);
  EXPECT_EQ(service->count(send), 2);
  isSent = false;
  EXPECT_ANY_THROW(await(actions->sendInvitations({u"dora@x.org"_s}, u"m1"_s)));
}

}  // namespace

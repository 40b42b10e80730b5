// Why somebody is not in a meeting, and what follows: at the door, and for who was in it a moment
// ago.
#include "l10n/localization.h"
#include "providers/room_page/room_message.h"
#include "room_page_test.h"
#include "testing/device_in.h"

using namespace room_page_test;

namespace {

using media::MediaProblem;

const Json noWords = Json::object();
const QString here = u"/room/m1"_s, away = u"/guest-join"_s, waiting = u"/room/m1/waiting"_s;

// What follows from it.
struct Then {
  bool triesAgain;
  QString location;
  QString text;  // a toast after leaving, else what the page shows or asks
  friend bool operator==(const Then&, const Then&) = default;
  friend void PrintTo(const Then& then, std::ostream* out) {
    *out << (then.triesAgain ? "tries again, " : "gives up, ") << then.location.toStdString()
         << ", \"" << then.text.toStdString() << '"';
  }
};

struct Case {
  const char* name;
  std::variant<core::HttpResponse, MediaProblem> answer;
  Then atTheDoor;
  Then afterAnOutage;
};

core::HttpResponse refusal(int status, const Json& body) {
  return fake_service::FakeSender::json(status, body);
}

class End : public Page, public testing::WithParamInterface<Case> {
 protected:
  const testing_kit::DeviceIn device{"UTC"};
  void answerSo() {
    if (const auto* const answer = std::get_if<core::HttpResponse>(&GetParam().answer))
      Page::refusal = *answer;
    else
      client->failNext(u"connect"_s, u"no"_s, std::get<MediaProblem>(GetParam().answer));
  }
  Then outcome() const {
    const auto message = roomMessage(l10n::texts(), state(), {}, {}, true);
    const QString said = !screen.toasts.isEmpty()  ? screen.toasts.last()
                         : !screen.asked.isEmpty() ? screen.asked.last()
                         : location() == here      ? message.title + u": "_s + message.text
                                                   : QString();
    return {reconnecting() != RoomReconnectPhase::idle, location(), said};
  }
};

TEST_P(End, LeadsToItsPlace) {
  answerSo();
  enter();
  EXPECT_EQ(outcome(), GetParam().atTheDoor);
  EXPECT_EQ(hasLeft(), location() == away || location() == u"/login");
  page.reset();
  Page::refusal.reset();
  settle();

  container.holder(roomReentryGuardProvider)->allowRejoin(u"m1"_s);
  screen = Screen();
  enter();
  ASSERT_TRUE(state().isConnected());
  client->room->end(media::DisconnectReason::signalClose);
  answerSo();
  pass(0s);
  EXPECT_EQ(outcome(), GetParam().afterAnOutage);
}

const QString interrupted =
    u"Disconnected from meeting: Your connection was interrupted. Rejoin to continue."_s;
const QString ended = u"The meeting has been ended by the host."_s;
const Then goesOn{true, here, interrupted};
const Then isOver{false, away, ended};

Then stays(const QString& text, bool triesAgain = false) {
  return {triesAgain, here, u"Can't join this meeting: "_s + text};
}
Case always(const char* name, std::variant<core::HttpResponse, MediaProblem> answer, Then then) {
  return {name, std::move(answer), then, then};
}

INSTANTIATE_TEST_SUITE_P(
    Of, End,
    testing::Values(
        always("TheWaitingRoom", refusal(403, {{"waitingRoom", true}}), {false, waiting, {}}),
        always("APasscode", refusal(403, {{"message", "Invalid meeting password"}}),
               {false, here, u"passcode"_s}),
        always("ManyPasscodes", refusal(429, {{"message", "Too many password attempts"}}),
               {false, away, u"Too many incorrect attempts. Please try again in a few minutes."_s}),
        always("AMissingAccount", refusal(400, {{"message", "authentication_required"}}),
               {false, u"/login"_s,
                u"The host allows only signed-in users in this meeting. Sign in with your account "
                u"and join again."_s}),
        always("AnotherDevice",
               refusal(409, {{"message", "already_joined"}, {"deviceLabel", "web"}}),
               {false, here,
                u"You're already in this meeting on a web browser. Join here and disconnect that "
                u"device?"_s}),
        Case{"AMeetingThatIsNotOn",
             refusal(409, {{"message", "Meeting is not currently active"}}),
             {false, waiting, {}},
             isOver},
        Case{"ASeries",
             refusal(409, {{"message", "not_in_schedule"}}),
             {false, away,
              u"This recurring room isn't open right now. Please join at the scheduled time."_s},
             isOver},
        Case{"ASeriesWithATime",
             refusal(409,
                     {{"message", "not_in_schedule"}, {"nextOccurrence", "2026-03-02T10:00:00Z"}}),
             {false, away, u"This recurring room opens at Mon, Mar 2 • 10:00 AM."_s},
             isOver},
        Case{"AnOldLink",
             refusal(409, {{"message", "meeting_link_expired"}}),
             {false, away,
              u"This meeting link has expired. Please request a new meeting link from the host."_s},
             isOver},
        always("TheEnd", refusal(409, {{"message", "meeting_ended_by_host"}}), isOver),
        always("ARemoval", refusal(403, {{"message", "removed_from_meeting_by_host"}}),
               {false, away, u"You were removed from the meeting by the host."_s}),
        always("APlan", refusal(402, {{"metricKey", "tenant.hosts.max"}, {"message", "No"}}),
               stays(u"No"_s)),
        always("AFullMeeting",
               refusal(402, {{"metricKey", "meeting.participants.max"}, {"limit", 3}}),
               stays(u"This meeting is full. Try again when someone has left."_s)),
        Case{"AReasonOfItsOwn", refusal(403, {{"message", "Not from this country"}}),
             stays(u"Not from this country"_s), stays(u"Not from this country"_s, true)},
        // As in a rolling restart.
        Case{"AGatewayThatKnowsNoMeeting", refusal(404, {{"message", "no route"}}),
             stays(u"no route"_s), stays(u"no route"_s, true)},
        Case{"ARefusalWithoutWords", refusal(404, noWords), stays(u"Meeting not found"_s),
             stays(u"Meeting not found"_s, true)},
        always("AGatewayWithAPage", refusal(404, "<html>Not found</html>"), goesOn),
        always("ATiredService", refusal(503, noWords), goesOn),
        always("AMediaServerThatIsDown", MediaProblem::other, goesOn),
        Case{"ANetworkForTheWebOnly", MediaProblem::noPath,
             stays(u"This network lets no sound or video through. Try another network."_s),
             stays(u"This network lets no sound or video through. Try another network."_s, true)},
        Case{"AServerThatNobodyTrusts", MediaProblem::notSecure,
             stays(u"No secure connection to the meeting is possible. Check this computer's date "
                   u"and the network."_s),
             stays(u"No secure connection to the meeting is possible. Check this computer's date "
                   u"and the network."_s,
                   true)}),
    [](const auto& info) { return info.param.name; });

}  // namespace

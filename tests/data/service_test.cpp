#include "core/errors/error_texts.h"
#include "core/errors/unanswered.h"
#include "data/failure.h"
#include "data/json.h"
#include "data/repositories/admin_repository.h"
#include "data/repositories/billing_repository.h"
#include "data/repositories/chat_repository.h"
#include "data/repositories/contact_repository.h"
#include "data/repositories/livekit_repository.h"
#include "data/repositories/meeting_repository.h"
#include "data/repositories/report_repository.h"
#include "data/repositories/whiteboard_repository.h"
#include "fake_service/fake_sender.h"

#include <QThread>

using namespace data;
using fake_service::FakeSender;
using testing_kit::await;
using namespace Qt::StringLiterals;

namespace {

class Service : public testing::Test {
 protected:
  // From now on the service answers so.
  void answers(int status, const std::string& body) {
    sender->answer = [=](const core::HttpRequest&) {
      return body.empty() ? core::HttpResponse{.status = status}
                          : FakeSender::json(status, json(body));
    };
  }
  void answersByPath(std::map<QString, std::pair<int, std::string>> replies) {
    sender->answer = [=](const core::HttpRequest& call) {
      const auto& [status, body] = replies.at(call.path);
      return FakeSender::json(status, json(body));
    };
  }
  // "POST /path?a=1 {"k":1}" of the last call.
  std::string said() const {
    const auto& call = sender->calls.last();
    auto text = (call.method + ' ' + call.path.toUtf8()).toStdString();
    if (!call.query.isEmpty()) text += '?' + kit::encodeQuery(call.query).toStdString();
    if (const auto* body = std::get_if<kit::Json>(&call.body)) text += ' ' + body->dump();
    return text;
  }
  QString header(const QString& name) const {
    for (const auto& [key, value] : sender->calls.last().headers)
      if (key == name) return value;
    return {};
  }
  template <typename T>
  QString failureOf(kit::Task<T> task) {
    try {
      await(std::move(task));
    } catch (const Failure& failure) {
      return failure.text();
    }
    return "succeeded";
  }

  testing_kit::LogLines log;  // nobody is signed in, and the client says so
  std::shared_ptr<FakeSender> sender = std::make_shared<FakeSender>();
  kit::Container container{FakeSender::overrides(sender)};
  std::shared_ptr<MeetingRepository> meetings = container.read(meetingRepositoryProvider);
};

std::string meeting(const std::string& uuid, int hour, const std::string& title = "t") {
  return "{'id': 1, 'meetingUuid': '" + uuid + "', 'title': '" + title +
         "', 'hostUserId': 1, 'hostUsername': 'ana', 'meetingStatus': 'SCHEDULED',"
         "'scheduledStartTime': '2026-01-05T" +
         std::to_string(hour) + ":00:00'}";
}

TEST_F(Service, MergesBothMeetingLists) {
  answersByPath({{"/meetings/host/my-meetings",
                  {200, "{'meetings': [" + meeting("a", 10) + "," + meeting("b", 12) + "]}"}},
                 {"/meetings/participant/my-meetings",
                  {200, "{'meetings': {}, 'data': [" + meeting("c", 11) + "," +
                            meeting("a", 10, "joined") + "]}"}}});
  const auto list = await(meetings->getMeetings());
  ASSERT_EQ(list.size(), 3);
  EXPECT_EQ(list[0].meetingUuid + list[1].meetingUuid + list[2].meetingUuid, "bca");
  EXPECT_EQ(list[2].title, "joined");

  answersByPath({{"/meetings/host/my-meetings", {503, "{'message': 'x'}"}},
                 {"/meetings/participant/my-meetings", {200, "{}"}}});
  EXPECT_EQ(failureOf(meetings->getMeetings()), "Server error. Please try again later.");
}

// A list of thousands would hold up the window.
TEST_F(Service, ReadsLongAnswersOnAnotherThread) {
  const auto client = container.read(core::apiClientProvider);
  const auto* const here = QThread::currentThread();
  for (const int length : {10, 1'000'000}) {
    answers(200, "{'text': '" + std::string(static_cast<std::size_t>(length), 'a') + "'}");
    const auto read = [here](const kit::Json& reply) {
      return std::pair(kit::textMember(reply, "text")->size(), QThread::currentThread() == here);
    };
    EXPECT_EQ(await(reading(client->get(u"/long"_s), read)),
              std::pair(qsizetype{length}, length < 100));
    const auto refuse = [](const kit::Json&) -> int { throw RecordError("no list"); };
    EXPECT_THROW(await(reading(client->get(u"/long"_s), refuse)), RecordError);
  }
}

TEST_F(Service, ExplainsRefusals) {
  const struct {
    int status;
    std::string body;
    const char* text;
  } cases[] = {
      {401, "{'message': 'x'}", "You are not authorized. Please log in again."},
      {402, "{'metricKey': 'hosts', 'limit': 3, 'message': 'm'}", "plan_limit|hosts|3|-1|m"},
      {402, "{'message': 'm'}", "m"},
      {402, "{}", "Not included in your plan."},
      {404, "", "Meeting not found."},
      {409, "{'error': 'e', 'details': 'd'}", "e"},
      {418, "", "Failed to pin message"},
      {422, "'plain'", "plain"},
      {403, "'<html><body>Forbidden</body></html>'",
       "You do not have permission to perform this action."},
      {503, "{'message': 'm'}", "Server error. Please try again later."},
  };
  for (const auto& [status, body, text] : cases) {
    answers(status, body);
    EXPECT_EQ(failureOf(meetings->pinChatMessage("m1", 4, true, {})), text) << status << body;
  }
  answers(200, "");
  EXPECT_EQ(failureOf(meetings->startMeeting("m1")),
            "Unexpected error while starting meeting: Exception: Failed to start meeting");
  answers(200, "{'meeting': {'id': 'x'}}");
  EXPECT_EQ(failureOf(meetings->startMeeting("m1")),
            "Unexpected error while starting meeting: 'id' is not a number");

  answers(429, "'Too many requests'");
  try {
    await(meetings->startMeeting("m1"));
    ADD_FAILURE() << "it has not begun";
  } catch (const Unavailable&) {
    EXPECT_TRUE(core::isRefusal(std::current_exception()));
  }
}

TEST_F(Service, ShowsGuestsWhatIsPublic) {
  answersByPath({{"/meetings/m1", {401, "{}"}},
                 {"/meetings/public/m1", {200, "{'data': " + meeting("m1", 10) + "}"}}});
  EXPECT_EQ(await(meetings->getMeetingById("m1")).meetingUuid, "m1");
  answersByPath({{"/meetings/m1", {403, "{}"}}, {"/meetings/public/m1", {404, "{}"}}});
  EXPECT_EQ(failureOf(meetings->getMeetingById("m1")), "Meeting not found.");

  answers(403, "{}");
  EXPECT_TRUE(await(meetings->getParticipants("m1")).isEmpty());
  answers(409, "{}");
  EXPECT_TRUE(await(meetings->getLiveRoster("m1")).isEmpty());
  EXPECT_EQ(failureOf(meetings->getParticipants("m1")),
            "A conflict occurred. The meeting may have been modified.");
}

TEST_F(Service, FindsTheIdInALink) {
  answers(200, meeting("m1", 10));
  for (const auto& [link, path] : {
           std::pair{" https://x.org/join/abc-123?pwd=1 ", "/meetings/public/abc-123"},
           {"mondara://host/room/xyz", "/meetings/public/xyz"},
           {"845 221 907", "/meetings/public/845%20221%20907"},
           {"../admin", "/meetings/public/..%2Fadmin"},
       }) {
    await(meetings->validateMeetingLink(link));
    EXPECT_EQ(sender->calls.last().path, path) << link;
  }
}

TEST_F(Service, SendsWhatTheServiceExpects) {
  answers(200, meeting("m1", 10));
  MeetingCreateRequest request{.title = "T",
                               .scheduledStartTime = kit::Instant::utc(2026, 1, 5, 9)};
  await(meetings->createMeeting(request));
  const auto sent = std::get<kit::Json>(sender->calls.last().body);
  EXPECT_EQ(sent["scheduledStartTime"], "2026-01-05T09:00:00");

  answers(200, "{}");
  EXPECT_EQ(await(meetings->requestWaitingRoomEntry("m1", "Ana", {})), "WAITING");
  EXPECT_EQ(said(), R"(POST /meetings/m1/waiting-room/request {"participantName":"Ana"})");
  EXPECT_EQ(await(meetings->getJoinReadiness("m1", "g")), (JoinReadiness{false, "NOT_STARTED"}));
  EXPECT_EQ(said(), "GET /meetings/m1/livekit/join-readiness?guestParticipantId=g");
  EXPECT_EQ(await(meetings->sendInvitations("m1", {"a@b.c"})), "Invitations sent");
  EXPECT_EQ(said(),
            R"(POST /meetings/m1/invitations/send {"emails":["a@b.c"],"sendImmediately":true})");

  await(meetings->pinChatMessage("m1", 42, false, "tok"));
  EXPECT_EQ(said(), "DELETE /meetings/m1/chat/42/pin");
  EXPECT_EQ(header("X-Chat-Token"), "tok");
  await(meetings->muteParticipant("m1", "u/1", true, ""));
  EXPECT_EQ(said(),
            R"(POST /meetings/m1/livekit/participants/u%2F1/mute {"muted":true,"kind":"audio"})");
  EXPECT_TRUE(header("X-Chat-Token").isEmpty());

  answers(500, "{}");
  EXPECT_NO_THROW(await(meetings->leaveWaitingRoom("m1", {})));
  EXPECT_EQ(await(meetings->checkJoinability("m1")), std::nullopt);
  answers(200, "{'canJoin': 'true', 'reason': 'full'}");
  EXPECT_EQ(await(meetings->checkJoinability("m1")), "full");
}

TEST_F(Service, SaysWhyTheRoomStaysClosed) {
  const auto room = container.read(liveKitRepositoryProvider);
  using enum RoomEnd::Reason;
  const auto time = core::parseServerTime(u"2026-02-01T09:00:00Z"_s);
  const RoomEnd signedOut{.reason = refused,
                          .words = "You are not authorized. Please log in again."};
  const struct {
    int status;
    std::string body;
    RoomEnd end;
  } cases[] = {
      {403, "{'waitingRoom': true, 'message': 'Meeting password'}", {waitingRoom}},
      {403, "{'message': 'waiting_room_required'}", {waitingRoom}},
      {403, "{'message': 'The Meeting Password is wrong'}", {passcodeNeeded}},
      {429, "{'message': 'Too many password attempts'}", {lockedOut}},
      {429, "{'message': 'Too many requests'}", {noAnswer}},
      {429,
       "{'message': 'Try it again in an hour'}",
       {.reason = refused, .words = "Try it again in an hour"}},
      {400, "{'message': 'authentication_required'}", {accountNeeded}},
      {409,
       "{'error': 'already_joined', 'deviceLabel': 'web', 'joinedAt': '2026-02-01T09:00:00Z'}",
       {.reason = joinedElsewhere, .device = "web", .time = time}},
      {409, "{'message': 'already_joined'}", {joinedElsewhere}},
      {409,
       "{'message': 'not_in_schedule', 'nextOccurrence': '2026-02-01T09:00:00Z'}",
       {.reason = notOpenNow, .time = time}},
      {409, "{'message': 'not_in_schedule', 'nextOccurrence': 'soon'}", {notOpenNow}},
      {409, "{'message': 'Meeting is not currently active.'}", {notStarted}},
      {409, "{'message': 'The room has not been created yet'}", {notStarted}},
      {409, "{'message': 'meeting_link_expired'}", {linkExpired}},
      {409, "{'message': 'meeting_ended_by_host'}", {ended}},
      {403, "{'message': 'removed_from_meeting_by_host'}", {removed}},
      {402,
       "{'metricKey': 'hosts', 'limit': 3}",
       {.reason = planLimit, .limit = {{.metricKey = "hosts", .limit = 3}}}},
      {402, "{'metricKey': 'meeting.participants.max', 'limit': 3}", {full}},
      // Whatever else the service has against it.
      {403, "{'message': 'Locked'}", {.reason = refused, .words = "Locked"}},
      {404,
       "{'message': 'Meeting not found.'}",
       {.reason = refused, .words = "Meeting not found."}},
      {400, "{'errors': {'name': ['Too long']}}", {.reason = refused, .words = "Too long"}},
      {403, "'This meeting is locked.'", {.reason = refused, .words = "This meeting is locked."}},
      // It need not say anything.
      {400, "", {.reason = refused, .words = "Invalid token request."}},
      {401, "{'message': 'x'}", signedOut},
      {402, "{}", {.reason = refused, .words = "Not included in your plan."}},
      {403, "{}", {.reason = refused, .words = "Access denied."}},
      {404, "", {.reason = refused, .words = "Meeting not found."}},
      {409, "{}", {.reason = refused, .words = "Meeting is not ready to start."}},
      {410, "", {.reason = refused, .words = "Failed to generate LiveKit access token"}},
      // What stands between us and the service tells nothing of the meeting, nor does its trouble.
      {404, "'<html>Not found</html>'", {noAnswer}},
      {502, "{'message': 'meeting_ended_by_host'}", {noAnswer}},
      {200, "{}", {noAnswer}},
  };
  for (const auto& [status, body, end] : cases) {
    SCOPED_TRACE(std::to_string(status) + body);
    answers(status, body);
    try {
      await(room->generateToken("m1", {}));
      ADD_FAILURE() << "let in";
    } catch (const EntryRefusal& refusal) {
      EXPECT_EQ(refusal.end, end) << codeOf(refusal.end.reason).toStdString();
    }
  }
  answers(200, "{'data': {'accessToken': 'a', 'wsUrl': 'w', 'roomName': 'r'}}");
  EXPECT_EQ(await(room->generateToken("m1", {.deviceId = "d", .chatToken = ""})).roomName, "r");
  EXPECT_EQ(said(), R"(POST /meetings/m1/livekit/token )"
                    R"({"deviceId":"d","deviceLabel":"windows","takeover":false})");
  EXPECT_EQ(header("Accept-Language"), "en");
  // The proof that a guest has kept from an earlier visit may be too old.
  sender->answer = [](const core::HttpRequest& call) {
    const bool isOld = call.headers.contains(std::pair(QString("X-Chat-Token"), QString("old")));
    return FakeSender::json(isOld ? 401 : 200,
                            json("{'accessToken': 'a', 'wsUrl': '', 'roomName': 'r'}"));
  };
  EXPECT_EQ(await(room->generateToken("m1", {.chatToken = "old"})).roomName, "r");

  for (const auto& [status, body, check] :
       {std::tuple{204, "", PasscodeCheck::ok},
        {403, "", PasscodeCheck::incorrect},
        {429, "", PasscodeCheck::lockedOut},
        {429, "{'message': 'Try it again in an hour'}", PasscodeCheck::lockedOut},
        {429, "{'message': 'Too many requests'}", PasscodeCheck::ok},
        {429, "'<html><body>Too Many Requests</body></html>'", PasscodeCheck::ok},
        {500, "", PasscodeCheck::ok}}) {
    answers(status, body);
    EXPECT_EQ(await(room->verifyPasscode("m1", "1")).check, check) << status << body;
  }
}

TEST_F(Service, BringsChatAndBoards) {
  const auto chat = container.read(chatRepositoryProvider);
  answers(200,
          "{'messages': [{'id': 1}, 7, {}, {'id': 2, 'attachments': [{'fileName': {}}]}],"
          " 'readState': [{'chatId': 'u:1'}]}");
  const auto page = await(chat->getHistory("m1", {}, 200, 57));
  EXPECT_EQ(said(), "GET /meetings/m1/chat?sinceId=57&limit=200");
  EXPECT_EQ(page.messages.size(), 2);
  EXPECT_EQ(page.sent, 4);
  EXPECT_EQ(page.readers.size(), 1);
  answers(200, "{'preview': 'x'}");
  EXPECT_EQ(await(chat->unfurl("m1", "https://x.org", {})), std::nullopt);
  const auto sent = sender->calls.size();
  EXPECT_ANY_THROW(await(chat->uploadAttachment("m1", {{}, "f", "picture", "bytes"}, {})));
  EXPECT_EQ(sender->calls.size(), sent) << "a bad type is not sent";

  const auto boards = container.read(whiteboardRepositoryProvider);
  for (const auto& [reply, board] :
       {std::pair{"{'a': 1}", "{'a': 1}"}, {"'{}'", "{}"}, {"[1]", "{}"}, {"''", "{}"}}) {
    answers(200, reply);
    EXPECT_EQ(await(boards->fetchLiveBoard("m1", "b", {})), json(board)) << reply;
  }
  answersByPath(
      {{"/meetings/m1/whiteboards",
        {200, "{'whiteboards': [5, {'id': 1, 'boardUuid': 'a'}, {'id': 2, 'boardUuid': 'b'}]}"}},
       {"/meetings/m1/whiteboards/2/download", {200, "{'a': 1}"}}});
  EXPECT_EQ(await(boards->fetchSavedBoard("m1", "b")), json("{'a': 1}"));
  EXPECT_EQ(await(boards->fetchSavedBoard("m1", "c")), std::nullopt);
  answers(200, "{}");
  await(boards->uploadSnapshot("m1", "b", {.board = "{}", .opCount = 3}, {}));
  EXPECT_EQ(said(), "POST /meetings/m1/whiteboards/b/snapshot?opCount=3");
  EXPECT_EQ(std::get<core::FormData>(sender->calls.last().body).files.size(), 1);
}

TEST_F(Service, KeepsContactsAndReports) {
  const auto contacts = container.read(contactRepositoryProvider);
  answers(200, "{'contacts': [5, {'id': 1}]}");
  EXPECT_EQ(await(contacts->getContacts()).size(), 1);
  answers(400, "{'message': 5}");
  EXPECT_EQ(failureOf(contacts->addContact("Ana", "a@b.c")), "Failed to add contact");
  answers(400, "{'message': 'Known already'}");
  EXPECT_EQ(failureOf(contacts->addContact("Ana", "a@b.c", 3)), "Known already");
  const auto refusals = [&] {
    try {
      await(contacts->addContact("Ana", "a@b.c", 3));
    } catch (...) {
      return core::fieldErrors(std::current_exception());
    }
    return QMap<QString, QString>();
  };
  answers(422, "{'message': 'Invalid', 'errors': {'contactEmail': 'taken'}}");
  EXPECT_EQ(refusals(), (QMap<QString, QString>{{"contactEmail", "taken"}}));
  EXPECT_EQ(said(), R"(POST /users/me/contacts )"
                    R"({"contactName":"Ana","contactEmail":"a@b.c","contactUserId":3})");

  const auto reports = container.read(reportRepositoryProvider);
  answers(200, "{'rows': [{}, {}]}");
  EXPECT_EQ(await(reports->getParticipantReport({.meetingUuid = "m 1"})).size(), 2);
  EXPECT_EQ(said(), "GET /reports/meetings/m%201/participants?unique=false");
  answers(200, "");
  EXPECT_EQ(await(reports->exportMeetingCsv({})), "");
  EXPECT_THAT(said(), testing::StartsWith("GET /reports/meetings/export?tz="));
}

TEST_F(Service, Administrates) {
  const auto admin = container.read(adminRepositoryProvider);
  answers(200,
          "{'users': null, 'graceDays': 14.0, 'settings': {'a': 5, 'b': true, 'c': null},"
          "'platforms': {'linux': {'latestVersion': '1'}, 'ios': 'x'}, 'success': 'true'}");
  EXPECT_TRUE(await(admin->listUsers()).isEmpty());
  EXPECT_EQ(said(), "GET /admin/users");
  EXPECT_EQ(await(admin->deleteHost(5)), 14);
  EXPECT_EQ(await(admin->getSettings()), (TextMap{{"a", "5"}, {"b", "true"}, {"c", ""}}));
  EXPECT_EQ(await(admin->getAppUpdates()),
            (PlatformMap{{"linux", {{"latestVersion", "1"}}}, {"ios", {}}}));
  EXPECT_FALSE(await(admin->sendTestEmail("a@b.c")).success);
  await(admin->updateSsoClient(3, {.clientKey = "k", .clientName = "n"}));
  EXPECT_EQ(said(),
            R"(PUT /platform/sso-clients/3 {"clientName":"n","allowedIps":"","active":true})");
  await(admin->listHosts({.status = "ACTIVE"}));
  EXPECT_EQ(said(), "GET /admin/hosts?status=ACTIVE&page=0&size=10");
  answers(200, "");
  EXPECT_EQ(await(admin->deleteHost(5)), 30);
  EXPECT_THROW(await(admin->listUsers()), RecordError);
}

TEST_F(Service, SellsPlansAndSaysWhyNot) {
  const auto billing = container.read(billingRepositoryProvider);
  const struct {
    int status;
    std::string body;
    const char* text;
  } refusals[] = {
      {200, "{'success': false}", "unknown: "},
      {200, "{'success': false, 'code': 'c', 'message': 'm'}", "c: m"},
      {409, "{'code': 'seats_not_fewer', 'message': 'm'}", "seats_not_fewer: m"},
      {500, "'<html>'", "unknown: An error occurred"},
  };
  for (const auto& [status, body, text] : refusals) {
    answers(status, body);
    try {
      await(billing->resume());
      ADD_FAILURE() << "went through: " << body;
    } catch (const BillingException& refusal) {
      EXPECT_STREQ(refusal.what(), text);
      EXPECT_EQ(refusal.statusCode, status);
    }
  }
  answers(200, "{'success': 'false', 'gatewayUrl': 'g', 'orderRef': 'o', 'invoices': []}");
  const Purchase purchase{"pro", BillingCycle::annual, 5};
  EXPECT_EQ(await(billing->checkout(purchase, "old")).orderRef, "o");
  EXPECT_EQ(said(), R"(POST /admin/billing/checkout )"
                    R"({"packageCode":"pro","cycle":"ANNUAL","seats":5,"replacesOrderRef":"old"})");
  EXPECT_EQ(await(billing->invoices(3, 10)).page, 3);
  EXPECT_EQ(await(billing->profile()), std::nullopt);
  EXPECT_THROW(await(billing->saveProfile({})), RecordError);
  EXPECT_THROW(await(billing->order("a/b c")), RecordError);
  EXPECT_EQ(said(), "GET /admin/billing/orders/a%2Fb%20c");
}

}  // namespace

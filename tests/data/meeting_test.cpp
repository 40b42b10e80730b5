#include "data/models/meeting.h"
#include "data/json.h"
#include "data/models/meeting_requests.h"

using namespace std::chrono_literals;
using namespace data;
using kit::Instant;

namespace {

const std::string plainMeeting =
    "'id': 42.9, 'meetingUuid': 'm1', 'title': 'Stand-up', 'hostUserId': 7, 'hostUsername': 'ana'";

MeetingResponse meeting(const std::string& members = "'meetingStatus': 'SCHEDULED'") {
  return MeetingResponse::fromJson(json("{" + plainMeeting + ", " + members + "}"));
}

TEST(Meeting, FillsInWhatTheServiceLeavesOut) {
  const auto read = meeting(
      "'meetingStatus': 'STARTED', 'maxParticipants': null, 'scheduledStartTime': '', "
      "'scheduledEndTime': '2025-03-01T09:30:00', 'actualStartTime': 5, 'participants': []");
  EXPECT_EQ(read.id, 42);
  EXPECT_EQ(read.maxParticipants, 100);
  EXPECT_TRUE(read.allowParticipantRename);
  EXPECT_EQ(read.chatPermission, "EVERYONE");
  EXPECT_EQ(read.recordingLocation, "CLOUD");
  EXPECT_FALSE(read.sessionHasChat);
  EXPECT_EQ(read.scheduledStartTime, Instant());
  EXPECT_EQ(read.scheduledEndTime, Instant::utc(2025, 3, 1, 9, 30));
  EXPECT_FALSE(read.scheduledEndTime.isUtc());
  EXPECT_FALSE(read.actualStartTime);
  ASSERT_TRUE(read.participants);
  EXPECT_TRUE(read.participants->isEmpty());
}

TEST(Meeting, FailsOnWhatItCannotBe) {
  const auto statuses = std::string("SCHEDULED, STARTED, ENDED, CANCELLED");
  const auto started = "'meetingStatus': 'STARTED', ";
  const struct {
    std::string members;
    std::string message;
  } cases[] = {
      {"'title': 'x'", "A value must be provided. Supported values: " + statuses},
      {"'meetingStatus': 'started'", "`started` is not one of the supported values: " + statuses},
      {"'meetingStatus': 4", "`4` is not one of the supported values: " + statuses},
      {started + std::string("'muteOnEntry': 'false'"), "'muteOnEntry' is not true or false"},
      {started + std::string("'maxParticipants': '42'"), "'maxParticipants' is not a number"},
      {started + std::string("'participants': {}"), "'participants' is not a list"},
      {started + std::string("'participants': [{'id': 1, 'participantRole': 'GUEST'}]"),
       "`GUEST` is not one of the supported values: HOST, MODERATOR, PARTICIPANT"},
      {started + std::string("'participants': [{'id': 1, 'participantRole': 'HOST', "
                             "'invitationStatus': 'PENDING', 'connectionQuality': 'LOST'}]"),
       "`LOST` is not one of the supported values: EXCELLENT, GOOD, POOR, UNKNOWN"},
  };
  for (const auto& [members, message] : cases)
    EXPECT_EQ(failure<MeetingResponse>("{" + plainMeeting + ", " + members + "}"), message);
  EXPECT_EQ(failure<MeetingResponse>("{'title': 'x', 'id': 1}"), "'meetingUuid' is missing")
      << "the first key of the record's order names the failure";
  EXPECT_NE(failure<MeetingResponse>("[]"), "");
}

TEST(Meeting, ReadsBackWhatItWrote) {
  const auto full = meeting(
      "'participantCount': 3, 'meetingStatus': 'ENDED', 'sessionHasChat': false, 'sessionId': 9,"
      "'recurrenceDaysOfWeek': 'MONDAY,FRIDAY', 'expiresAt': '2025-03-01T09:30:00.000001Z',"
      "'participants': [{'id': 1, 'participantRole': 'HOST', 'invitationStatus': 'ACCEPTED',"
      "'joinTime': '2025-03-01T09:30:00+01:00', 'firstName': 'Zoë'}]");
  const auto written = full.toJson();
  EXPECT_EQ(MeetingResponse::fromJson(written), full);
  EXPECT_EQ(written["expiresAt"], "2025-03-01T09:30:00.000001Z");
  EXPECT_EQ(written["participants"][0]["joinTime"], "2025-03-01T08:30:00.000Z");
  for (const auto& [key, value] : written.items()) EXPECT_FALSE(value.is_null()) << key;
  EXPECT_EQ(written.begin().key(), "id");
  EXPECT_EQ(written.size(), 32u + 5u);
}

TEST(Meeting, HidesItsSecretsInTexts) {
  const auto text = meeting("'meetingStatus': 'ENDED', 'meetingPassword': 's3cret'").toText();
  EXPECT_FALSE(text.contains("s3cret"));
  EXPECT_TRUE(text.startsWith("MeetingResponse(id: 42, meetingUuid: m1, title: Stand-up, "));
  EXPECT_TRUE(text.contains("meetingStatus: MeetingStatus.ended"));
  EXPECT_TRUE(text.contains("meetingPassword: set"));
  EXPECT_TRUE(text.contains("dialInPin: none"));
}

TEST(Meeting, KnowsWhenItIsOver) {
  const auto now = Instant::local(2026, 1, 5, 12);
  enum Room { ordinary, untimedRoom, nextRoom, untimedOnly };
  const struct {
    MeetingStatus status;
    Room room;
    int endsInMinutes;
    bool expired, past, pastForListing;
  } cases[] = {
      {MeetingStatus::scheduled, ordinary, -1, true, true, true},
      {MeetingStatus::scheduled, ordinary, 0, false, false, false},
      {MeetingStatus::started, ordinary, 60, false, false, true},
      {MeetingStatus::started, ordinary, -60, false, false, true},
      {MeetingStatus::started, nextRoom, -60, false, false, false},
      {MeetingStatus::scheduled, untimedRoom, -60, false, false, false},
      {MeetingStatus::scheduled, untimedOnly, -60, true, true, true},
      {MeetingStatus::ended, untimedRoom, 60, false, true, true},
      {MeetingStatus::cancelled, ordinary, 60, false, true, true},
  };
  for (const auto& c : cases) {
    MeetingModel model;
    model.status = c.status;
    model.scheduledEndTime = now + std::chrono::minutes(c.endsInMinutes);
    model.isRecurringRoom = c.room == untimedRoom || c.room == nextRoom;
    model.noFixedTime = c.room == untimedRoom || c.room == untimedOnly;
    if (c.room == nextRoom) model.nextOccurrence = now;
    const auto name = valueText(c.status).toStdString() + " " + std::to_string(c.room);
    EXPECT_EQ(model.isExpired(now), c.expired) << name;
    EXPECT_EQ(model.isPast(now), c.past) << name;
    EXPECT_EQ(model.isPastForListing(now), c.pastForListing) << name;
  }
}

TEST(Meeting, WorksOutItsEndItsIdsAndItsHost) {
  auto model = MeetingModel::fromResponse(meeting());
  EXPECT_EQ(model.id, "42");
  EXPECT_TRUE(model.isHost(QString("7")));
  EXPECT_FALSE(model.isHost(std::nullopt));
  EXPECT_EQ(model.hostFullName(), "ana");
  EXPECT_EQ(model.publicJoinId(), "m1");
  EXPECT_EQ(model.rowKey(), "m1");

  const auto nine = Instant::local(2026, 1, 5, 9);
  model.scheduledStartTime = nine;
  model.scheduledEndTime = nine + 45min + 59s;
  EXPECT_EQ(model.scheduledDuration(), 45);
  EXPECT_EQ(model.effectiveEnd(), model.scheduledEndTime);
  model.isRecurringRoom = true;
  model.nextOccurrence = nine + 1h;
  EXPECT_EQ(model.effectiveEnd(), model.scheduledEndTime + 1h);
  model.sessionStartedAt = nine + 2h;
  EXPECT_EQ(model.effectiveEnd(), model.scheduledEndTime + 2h);
  model.isPersonal = true;
  EXPECT_EQ(model.effectiveEnd(), std::nullopt);
  model.sessionId = 12;
  EXPECT_EQ(model.effectiveEnd(), std::nullopt) << "the session still runs";
  model.sessionEndedAt = nine + 3h;
  EXPECT_EQ(model.effectiveEnd(), nine + 3h);

  EXPECT_EQ(model.rowKey(), "m1#12");
  model.seriesPublicId = "";
  EXPECT_EQ(model.publicJoinId(), "m1");
  model.seriesPublicId = "s9";
  EXPECT_EQ(model.publicJoinId(), "s9");

  const auto written = model.toJson();
  EXPECT_EQ(written["id"], "42");
  EXPECT_EQ(written["status"], "SCHEDULED");
  EXPECT_EQ(written["nextOccurrence"], "2026-01-05T10:00:00.000");
  EXPECT_EQ(written["sessionEndedAt"], (nine + 3h).toUtc().toIso8601().toStdString());
}

TEST(Participant, HasANameAndInitials) {
  const struct {
    std::string members;
    const char *fullName, *initials;
  } cases[] = {
      {"'firstName': 'ada', 'lastName': 'Lovelace'", "ada Lovelace", "AL"},
      {"'lastName': 'Lovelace', 'username': 'zed'", "Lovelace", "Z"},
      {"'firstName': '', 'lastName': 'Lovelace', 'username': 'zed'", " Lovelace", "Z"},
      {"'participantName': '  mary   ann smith '", "  mary   ann smith ", "MS"},
      {"'participantName': 'mary'", "mary", "M"},
      {"'participantEmail': 'q@example.org'", "Anonymous", "Q"},
      {"'firstName': '🦊 fox'", "🦊 fox", "🦊"},
      {"'userId': 1", "Anonymous", "?"},
  };
  for (const auto& c : cases) {
    const auto person = ParticipantResponse::fromJson(json(
        "{'id': 1, 'participantRole': 'HOST', 'invitationStatus': 'PENDING', " + c.members + "}"));
    EXPECT_EQ(person.fullName(), QString(c.fullName));
    EXPECT_EQ(person.initials(), QString(c.initials));
  }
}

TEST(MeetingRequests, SendWhatIsSet) {
  const MeetingUpdateRequest update{.title = "T"};
  EXPECT_EQ(update.toJson(),
            json("{'title': 'T', 'isPasswordProtected': false, 'waitingRoomEnabled': false,"
                 "'dialInEnabled': false, 'hostVideoOn': false, 'participantVideoOn': false,"
                 "'participantScreenShareOn': false}"));

  const MeetingCreateRequest create{.title = "T",
                                    .scheduledStartTime = Instant::utc(2025, 3, 1, 9, 30).toLocal(),
                                    .meetingPassword = "s3cret",
                                    .recurrenceDaysOfWeek = QStringList{"MONDAY", "FRIDAY"}};
  const auto written = create.toJson();
  EXPECT_EQ(written["scheduledStartTime"], "2025-03-01T09:30:00.000Z");
  EXPECT_EQ(written["recurrenceDaysOfWeek"], json("['MONDAY', 'FRIDAY']"));
  EXPECT_EQ(written["allowParticipantRename"], true);
  EXPECT_FALSE(written.contains("description"));
  EXPECT_FALSE(create.toText().contains("s3cret"));
}

}  // namespace

#include "data/json.h"
#include "data/models/account.h"
#include "data/models/background_effect.h"
#include "data/models/billing.h"
#include "data/models/chat.h"
#include "data/models/contact.h"
#include "data/models/livekit_token.h"
#include "data/models/meeting_session.h"
#include "data/models/plan.h"
#include "data/models/recent_meeting.h"
#include "data/models/report.h"
#include "data/models/user_settings.h"
#include "data/models/web_socket_event.h"

using namespace data;
using kit::Instant;

namespace {

TEST(User, ReadsAndWritesWithDefaults) {
  const auto user =
      UserResponse::fromJson(json("{'email': 'a@b.c', 'id': 42.0, 'username': 'ana'}"));
  EXPECT_EQ(user.toJson(), json("{'id': 42, 'email': 'a@b.c', 'username': 'ana', 'isActive': true,"
                                "'emailVerified': false, 'passwordLoginEnabled': true,"
                                "'provisionedVia': 'DIRECT', 'role': 'USER'}"));
  EXPECT_EQ(UserModel::fromUserResponse(user).id, "42");

  const auto dated = [](const std::string& date) {
    return UserResponse::fromJson(
        json("{'id': 1, 'email': '', 'username': '', 'createdAt': '" + date + "'}"));
  };
  EXPECT_EQ(dated("2025-03-01T09:30:00").createdAt, Instant::local(2025, 3, 1, 9, 30));
  EXPECT_EQ(dated("2025-03-01T09:30:00").toJson()["createdAt"], "2025-03-01T09:30:00.000");
  EXPECT_EQ(dated("2025-03-01T09:30:00Z").toJson()["createdAt"], "2025-03-01T09:30:00.000Z");
  EXPECT_THROW(dated("yesterday"), RecordError);
  EXPECT_EQ(failure<UserResponse>("{'id': '42', 'email': '', 'username': ''}"),
            "'id' is not a number");
  EXPECT_EQ(failure<UserResponse>("{'id': 42, 'email': null, 'username': ''}"),
            "'email' is missing");
}

TEST(User, HasNamesAndRights) {
  const struct {
    std::optional<QString> first, last;
    QString username;
    QString fullName, initials;
  } names[] = {
      {"Ana", "diaz", "x", "Ana diaz", "AD"},
      {"ana", {}, "x", "ana", "A"},
      {"", "", "zed", "zed", "Z"},
      {{}, "Diaz", "zed", "Diaz", "Z"},
      {{}, {}, "zed", "zed", "Z"},
      {{}, {}, "", "", "?"},
  };
  for (const auto& n : names) {
    UserModel user;
    user.firstName = n.first;
    user.lastName = n.last;
    user.username = n.username;
    EXPECT_EQ(user.fullName(), n.fullName);
    EXPECT_EQ(user.initials(), n.initials);
  }
  UserModel user;
  for (const auto* role : {"owner", "Admin", "SUPER_ADMIN"}) {
    user.role = role;
    EXPECT_TRUE(user.isAdmin()) << role;
  }
  EXPECT_TRUE(user.isSuperAdmin());
  user.role = "MODERATOR";
  EXPECT_FALSE(user.isAdmin());
  for (const auto& [pmi, grouped] : {std::pair{"1234567890", "1234 5678 90"},
                                     {"12345678", "1234 5678"},
                                     {"123", "123"},
                                     {"", ""}}) {
    user.personalMeetingId = pmi;
    EXPECT_EQ(user.formattedPmi(), grouped);
  }
}

TEST(Account, ReadsSignInsAndKeepsTheirSecrets) {
  const std::string user = "'user': {'id': 1, 'email': 'a@b.c', 'username': 'ana'}";
  const auto signIn = AuthResponse::fromJson(
      json("{'accessToken': 'aaa', 'refreshToken': 'rrr', 'tokenType': null, " + user + "}"));
  EXPECT_EQ(signIn.tokenType, "Bearer");
  EXPECT_FALSE(signIn.toJson().contains("expiresIn"));
  EXPECT_EQ(AuthResponse::fromJson(signIn.toJson()), signIn);
  EXPECT_TRUE(
      signIn.toText().startsWith("AuthResponse(accessToken: set, refreshToken: set, tokenType: "));
  EXPECT_EQ(failure<AuthResponse>("{'accessToken': 'a', 'refreshToken': 'r'}"),
            "'user' is missing");
  EXPECT_EQ(failure<AuthResponse>(
                "{'accessToken': 'a', 'refreshToken': 'r', 'expiresIn': '3600', " + user + "}"),
            "'expiresIn' is not a number");

  const RegisterRequest request{.email = "a@b.c", .username = "ana", .bio = "x"};
  EXPECT_EQ(request.toJson(), json("{'email': 'a@b.c', 'password': '', 'confirmPassword': '',"
                                   "'firstName': '', 'lastName': '', 'organizationName': ''}"));
  EXPECT_EQ((ChangePasswordRequest{.newPassword = "n", .username = "ana"}.toJson()),
            json("{'newPassword': 'n', 'username': 'ana'}"));
}

TEST(LiveKitToken, TravelsWithoutWhatIsNotSet) {
  const LiveKitTokenRequest request{.participantEmail = "a@b.c", .deviceId = "d"};
  EXPECT_EQ(request.toJson(), json("{'deviceId': 'd', 'takeover': false}"));
  const std::string door = "'accessToken': 'aaa', 'wsUrl': 'w', 'roomName': 'r'";
  const auto reply = LiveKitTokenResponse::fromJson(
      json("{" + door + ", 'sessionEndsInSeconds': 120.5, 'chatToken': 'ccc'}"));
  EXPECT_EQ(reply.sessionEndsInSeconds, 120);
  EXPECT_EQ(LiveKitTokenResponse::fromJson(reply.toJson()), reply);
  EXPECT_FALSE(reply.toText().contains("aaa") || reply.toText().contains("ccc"));
  EXPECT_EQ(failure<LiveKitTokenResponse>("{" + door + ", 'host': 'true'}"),
            "'host' is not true or false");
}

TEST(ChatMessage, ReadsWhateverItCan) {
  EXPECT_EQ(ChatMessageModel::fromJson(json("{}")), ChatMessageModel());
  const auto message = ChatMessageModel::fromJson(
      json("{'sentAt': 12345, 'replyTo': {'id': 4, 'senderName': 'Ana'},"
           "'mentions': [7, 'abc', null], 'attachments': [1, {'fileName': null}]}"));
  EXPECT_FALSE(message.sentAt);
  EXPECT_EQ(message.replyTo, (ChatReplyPreview{.id = 4, .senderName = "Ana"}));
  EXPECT_EQ(message.mentions, (QStringList{"7", "abc", "null"}));
  EXPECT_EQ(message.attachments, QList{ChatAttachment()});

  // Read from the right, this would end with "pdf".
  const auto disguised = ChatMessageModel::fromJson(
      json("{'senderName': '\u200FAna\\n', 'attachments': [{'fileName': '\u200Fpdf.\u200Fexe'}],"
           "'replyTo': {'senderName': 'Bo\\n\\nLind'}, 'pinnedByName': 'Bo\\n\\nLind'}"));
  EXPECT_EQ(disguised.senderName, "Ana");
  EXPECT_EQ(disguised.replyTo->senderName, "Bo Lind");
  EXPECT_EQ(disguised.pinnedByName, "Bo Lind");
  EXPECT_EQ(disguised.attachments[0].fileName, "pdf.exe");

  const auto nameless =
      ChatMessageModel::fromJson(json("{'senderName': '', 'replyTo': {'senderName': '\u200F '}}"));
  EXPECT_EQ(nameless.senderName, "Participant");
  EXPECT_EQ(nameless.replyTo, ChatReplyPreview());

  const auto odd = json("{'replyTo': 'x', 'mentions': 'abc', 'attachments': {}}");
  EXPECT_EQ(ChatMessageModel::fromJson(odd), ChatMessageModel());
  EXPECT_EQ(failure<ChatMessageModel>("{'attachments': [{'width': '5'}]}"),
            "'width' is not a number");
}

TEST(ChatMessage, KnowsTheOtherParty) {
  ChatMessageModel message{.senderChatId = "me"};
  EXPECT_EQ(message.peerChatId("me"), std::nullopt);
  message.recipientChatId = "b";
  EXPECT_EQ(message.peerChatId("me"), "b");
  EXPECT_EQ(message.peerChatId("b"), "me");
  const ChatAttachmentDraft draft{
      .objectKey = "k", .fileName = "f", .mimeType = "image/png", .url = "u"};
  EXPECT_EQ(draft.toWire(), json("{'objectKey': 'k', 'fileName': 'f', 'mimeType': 'image/png'}"));
  EXPECT_TRUE(draft.toAttachment().isImage());
}

TEST(WebSocketEvent, KeepsItsPayloadAndRefusesStrangers) {
  const auto event = [](const std::string& data) {
    return WebSocketEvent::fromJson(
        json("{'type': 'HAND_RAISED', 'eventId': 'e', 'timestamp':"
             "'2025-03-01T09:30:00.000Z', 'data': " +
             data + "}"));
  };
  const auto raised = event("{'a': 1, 'b': {'c': [1, 2], 'd': 2}}");
  EXPECT_EQ(raised.type, WsEventType::handRaised);
  EXPECT_TRUE(raised.timestamp.isUtc());
  EXPECT_EQ(WebSocketEvent::fromJson(raised.toJson()), raised);
  EXPECT_EQ(raised, event("{'b': {'d': 2, 'c': [1, 2]}, 'a': 1}"));
  EXPECT_NE(raised, event("{'a': 1, 'b': {'c': [2, 1], 'd': 2}}"));
  EXPECT_FALSE(event("null").toJson().contains("data"));
  EXPECT_TRUE(event("{'chatToken': 'ccc'}").toText().contains("WsEventType.handRaised"));
  EXPECT_FALSE(event("{'chatToken': 'ccc'}").toText().contains("ccc"));
  EXPECT_THROW(event("[]"), RecordError);
  EXPECT_THAT(failure<WebSocketEvent>("{'type': 'hand_raised'}"),
              testing::StartsWith("`hand_raised` is not one of the supported values: MEETING_ST"));
}

TEST(Sessions, LabelTheirLengthAndSize) {
  for (const auto& [seconds, label] : std::initializer_list<std::pair<int, std::optional<QString>>>{
           {0, {}}, {5, "0:05"}, {65, "1:05"}, {3600, "1:00:00"}, {3725, "1:02:05"}})
    EXPECT_EQ(MeetingSessionInfo{.durationSeconds = seconds}.durationLabel(), label) << seconds;
  constexpr std::int64_t kb = 1024, mb = kb * kb, gb = mb * kb;
  for (const auto& [size, label] :
       std::initializer_list<std::pair<std::int64_t, std::optional<QString>>>{
           {0, {}},
           {1023, "1023 B"},
           {kb, "1.0 KB"},
           {1280, "1.3 KB"},
           {100 * kb, "100 KB"},
           {150 * mb, "150 MB"},
           {5 * gb, "5.0 GB"},
           {2000 * gb, "2000 GB"}})
    EXPECT_EQ(Recording{.fileSize = size}.sizeLabel(), label) << size;
  EXPECT_TRUE(Recording::fromJson(json("{'id': 1}")).isActive());
  EXPECT_EQ(LiveParticipant::fromJson(json("{'name': ' Ana '}")).name, "Ana");
  EXPECT_NE(failure<LiveParticipant>("{'joinedAt': 'now'}"), "");
}

TEST(Counts, AreNeverBelowNoneNorBeyondReckoning) {
  const auto session = MeetingSessionInfo::fromJson(
      json("{'id': 1, 'peakParticipants': -3, 'durationSeconds': 9e18, 'messageCount': 5}"));
  EXPECT_EQ(session.peakParticipants, 0);
  EXPECT_EQ(session.messageCount, 5);
  EXPECT_GT(kit::Duration(std::chrono::minutes(*session.durationSeconds)), kit::Duration(0));
  EXPECT_EQ(failure<MeetingSessionInfo>("{'id': 1, 'messageCount': '5'}"),
            "'messageCount' is not a number");
}

TEST(RecentMeeting, SurvivesTheDevicesStore) {
  const QList<RecentMeeting> list{
      {.meetingUuid = "m", .joinedAt = Instant::local(2026, 1, 5, 9)},
      {.meetingUuid = "n", .publicJoinId = "", .joinedAt = Instant::utc(2026, 1, 5, 9)}};
  const auto text = RecentMeeting::encodeList(list);
  EXPECT_EQ(RecentMeeting::decodeList(text), list);
  EXPECT_TRUE(text.startsWith(R"([{"meetingUuid":"m","publicJoinId":null,"title":"Unknown)"));
  EXPECT_EQ(list[1].displayId(), "n");
  for (const auto* damaged : {"", "{}", "[1]", R"([{"meetingUuid":"m"}])", "[{"})
    EXPECT_THROW(RecentMeeting::decodeList(damaged), RecordError) << damaged;
}

TEST(UserSettings, FlipsOnlyWhatIsClearlySet) {
  EXPECT_EQ(UserSettings::fromJson(json("{}")), UserSettings());
  const auto read = UserSettings::fromJson(
      json("{'meetingReminders': 0, 'incomingCallRing': false, 'autoRecord': 1,"
           "'hideDialInNumbers': true, 'defaultMeetingDurationMinutes': 45.9}"));
  EXPECT_TRUE(read.meetingReminders);
  EXPECT_FALSE(read.incomingCallRing);
  EXPECT_FALSE(read.autoRecord);
  EXPECT_TRUE(read.hideDialInNumbers);
  EXPECT_EQ(read.defaultMeetingDurationMinutes, 45);
  EXPECT_EQ(failure<UserSettings>("{'timeZone': 5}"), "'timeZone' is not a text");
}

TEST(BackgroundEffect, IsNoneWhenItsStoreIsDamaged) {
  const BackgroundEffect picture{.type = BackgroundEffectType::customImage,
                                 .filePath = "/p",
                                 .previewBytes = QByteArray("\0\xff", 2)};
  EXPECT_EQ(BackgroundEffect::fromEncoded(picture.encode()), picture);
  EXPECT_EQ(BackgroundEffect().toJson(),
            json("{'type': 'none', 'blurRadius': 12, 'assetPath': null, 'displayName': null,"
                 "'filePath': null}"));
  EXPECT_EQ(BackgroundEffect::fromEncoded(std::nullopt), BackgroundEffect());
  for (const auto* damaged : {" ", "{", "[]", R"({"type":"blur","blurRadius":"5"})",
                              R"({"type":"blur","previewBytes":"!"})", R"({"type":"Blur"})"})
    EXPECT_EQ(BackgroundEffect::fromEncoded(QString(damaged)), BackgroundEffect()) << damaged;
}

TEST(Plans, ReadGrantsAndLimits) {
  const auto plan = Plan::fromJson(json(
      "{'priceCents': 1999.9, 'features': {'a': 'full', 'b': 'LIMITED', 'c': null, 'd': 'NONE'}}"));
  EXPECT_EQ(plan.priceCents, 1999);
  EXPECT_EQ(plan.grant("a"), FeatureGrant::allowed);
  EXPECT_EQ(plan.grant("b"), FeatureGrant::limited);
  for (const auto* none : {"c", "d", "e"}) EXPECT_EQ(plan.grant(none), FeatureGrant::denied);
  EXPECT_NE(failure<Plan>("{'features': {'a': true}}"), "");

  const auto mine = MySubscription::fromJson(
      json("{'limits': {'people': {'base': 100, 'effective': 300}, 'hosts': 5, 'x': '7', 'y': {}},"
           "'endsAt': '2025-03-01T09:30:00'}"));
  EXPECT_EQ(mine.limits, (KeyedList<std::int64_t>{{"people", 300}, {"hosts", 5}}));
  EXPECT_EQ(mine.endsAt, Instant::local(2025, 3, 1, 9, 30)) << "without a zone, local here";
  EXPECT_TRUE(mine.isActive());
}

TEST(Billing, FallsBackInsteadOfFailing) {
  const auto quote = BillingQuote::fromJson(
      json("{'totalCents': '5', 'cycle': 'annual', 'periodEndsAt': '2025-03-01T09:30:00'}"));
  EXPECT_EQ(quote, (BillingQuote{.periodEndsAt = Instant::utc(2025, 3, 1, 9, 30)}));
  EXPECT_NE(failure<BillingQuote>("{'packageName': 5}"), "");

  const auto subscription = BillingSubscription::fromJson(
      json("{'cycle': 'ANNUAL', 'periodEndsAt': '2025-03-01T09:30:00', 'scheduled':"
           "{'pendingSeats': 3, 'cancelAtPeriodEnd': true}}"));
  EXPECT_EQ(subscription,
            (BillingSubscription{
                .cycle = BillingCycle::annual, .pendingSeats = 3, .cancelAtPeriodEnd = true}));
  const auto invoice = BillingInvoice::fromJson(json("{'lines': [{'amountCents': 5.5}, 7, 'x']}"));
  EXPECT_EQ(invoice.lines, QList{BillingInvoiceLine{.amountCents = 5}});
  EXPECT_EQ(invoice.cycle, std::nullopt);
  EXPECT_TRUE(PaymentOrderStatus::fromJson(json("{}")).isPending());
  EXPECT_STREQ(BillingException("seats_not_fewer", "").what(), "seats_not_fewer: ");
}

TEST(Reports, AskAndCount) {
  ReportFilter filter{.from = QDate(2025, 3, 1), .meetingId = " m1 "};
  EXPECT_EQ(filter.toQuery(),
            (kit::QueryItems{
                {"from", "2025-03-01"}, {"meetingId", "m1"}, {"page", "0"}, {"size", "10"}}));
  filter = {.meetingId = "  "};
  EXPECT_TRUE(filter.toQuery(false).isEmpty());

  MeetingReportPage page{.rows = QList<MeetingReportRow>(4), .page = 2, .totalElements = 24};
  EXPECT_EQ(page.lastShown(), 24);
  page.totalElements = 0;
  EXPECT_EQ(page.lastShown(), 0);
  EXPECT_NE(failure<MeetingReportPage>("{'rows': [1]}"), "");
  const auto person = ParticipantReportRow::fromJson(json("{'guest': 'true'}"));
  EXPECT_FALSE(person.guest);
  EXPECT_EQ(person.sessions, 1);
  EXPECT_EQ(ContactModel::fromJson(json("{'id': 1, 'contactEmail': 'q@x.org'}")).label(),
            "q@x.org");
  EXPECT_EQ(ContactModel::fromJson(json("{'id': 12.0}")).toJson(),
            json("{'id': 12, 'contactName': '', 'contactEmail': '', 'registered': false}"));
}

}  // namespace

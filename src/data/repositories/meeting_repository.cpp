#include "data/repositories/meeting_repository.h"

#include <algorithm>

#include <QDateTime>
#include <QHash>

#include "data/repositories/refusals.h"

using namespace Qt::StringLiterals;

namespace data {
namespace {

using core::ApiEndpoints;
using kit::Json;
using kit::Task;

// One invitee must not hide the meeting.
MeetingResponse readMeeting(const Json& json) {
  return readSparing<MeetingResponse, ParticipantResponse>(json, "participants");
}

template <typename T>
auto listOf(const char* key, Reader<T> read = readAs<T>) {
  return [key, read](const Json& reply) { return payloadList(reply, key, read); };
}

// A meeting may come wrapped; an empty reply is a failure with this text.
auto meetingOr(const char* failure) {
  return [failure](const Json& reply) {
    if (reply.is_null()) throw Failure(QString::fromUtf8(failure));
    for (const auto* wrapper : {"meeting", "data"})
      if (const auto& inner = memberOf(reply, wrapper); inner.is_object())
        return readMeeting(inner);
    return readMeeting(reply);
  };
}

auto textOr(const char* key, const char* otherwise) {
  return [key, otherwise](const Json& reply) {
    const auto& text = memberOf(objectIn(reply), key);
    QString result = QString::fromUtf8(otherwise);
    if (!text.is_null()) readValue(key, text, result);
    return result;
  };
}

// The service takes schedule times to the second, in UTC without saying so.
Json withPlainTimes(Json request) {
  for (const auto* key : {"scheduledStartTime", "scheduledEndTime"})
    if (const auto time = kit::textMember(request, key)) request[key] = time->section(u'.', 0, 0);
  return request;
}

kit::QueryItems exportQuery() {
  const int offset = QDateTime::currentDateTime().offsetFromUtc() / 60;
  return {{u"tzOffsetMinutes"_s, QString::number(offset)}, {u"includeEvents"_s, u"false"_s}};
}

Json guestBody(const std::optional<QString>& guestParticipantId) {
  Json body = Json::object();
  if (guestParticipantId) body["guestParticipantId"] = *guestParticipantId;
  return body;
}

QString meetingIdIn(const QString& linkOrId) {
  const auto typed = linkOrId.trimmed();
  const auto link = kit::Uri::parse(typed);
  if (!link || link->scheme.isEmpty() || link->host.isEmpty() || link->pathSegments.isEmpty())
    return typed;
  const auto join = link->pathSegments.indexOf(u"join"_s);
  return join >= 0 && join + 1 < link->pathSegments.size() ? link->pathSegments[join + 1]
                                                           : link->pathSegments.last();
}

constexpr StatusText meetingTexts[] = {
    {400, core::Trouble::badRequest},   {401, core::Trouble::signedOut, true},
    {402, core::Trouble::notInPlan},    {403, core::Trouble::notAllowed},
    {404, core::Trouble::notFound},     {409, core::Trouble::changedMeanwhile},
    {422, core::Trouble::badInput},     {500, core::Trouble::server, true},
    {502, core::Trouble::server, true}, {503, core::Trouble::server, true},
};

// Inside a catch block: throws the error again with a text to show. `doing` names what was being
// done, for errors that are no refusal; without it they stay as they are.
[[noreturn]] void rethrowExplained(const char* refused, const char* doing) {
  try {
    throw;
  } catch (const core::ApiException& error) {
    const QString text = refusalText(error, meetingTexts, refused);
    if (error.statusCode.value_or(500) >= 500) throw Unavailable(text);
    // What was refused stays inside: for the form that shows it at its field, and because nothing
    // has come of it.
    if (error.statusCode == 429) std::throw_with_nested(Unavailable(text));
    std::throw_with_nested(Failure(text));
  } catch (const std::exception&) {
    if (!doing) throw;
    std::throw_with_nested(Failure(u"Unexpected error while "_s + QString::fromUtf8(doing) +
                                   u": "_s + unexpectedErrorText()));
  }
}

template <typename T>
Task<T> explained(Task<T> call, const char* refused, const char* doing = nullptr) {
  try {
    co_return co_await call;
  } catch (...) {
    rethrowExplained(refused, doing);
  }
}

// The call's reply must be a meeting; an empty one fails with `empty`.
Task<MeetingResponse> meetingFrom(Task<Reply> call, const char* refused, const char* doing,
                                  const char* empty = nullptr) {
  return explained(reading(std::move(call), meetingOr(empty ? empty : refused)), refused, doing);
}

// A meeting in both lists stands once, as its later record. Records are big: there may be
// thousands, and each is moved once.
QList<MeetingResponse> merged(QList<MeetingResponse> hosted, QList<MeetingResponse> joined) {
  std::vector<MeetingResponse*> order;
  QHash<QString, std::size_t> places;
  for (auto* list : {&hosted, &joined})
    for (auto& meeting : *list) {
      const auto place = places.constFind(meeting.meetingUuid);
      if (place != places.constEnd()) {
        order[*place] = &meeting;
      } else {
        places.insert(meeting.meetingUuid, order.size());
        order.push_back(&meeting);
      }
    }
  std::ranges::stable_sort(order, [](const auto* a, const auto* b) {
    return a->scheduledStartTime.isAfter(b->scheduledStartTime);
  });
  QList<MeetingResponse> meetings;
  meetings.reserve(static_cast<qsizetype>(order.size()));
  for (auto* meeting : order) meetings += std::move(*meeting);
  return meetings;
}

Task<QList<MeetingResponse>> bothLists(Task<QList<MeetingResponse>> hosting,
                                       Task<QList<MeetingResponse>> joining) {
  QList<MeetingResponse> hosted;
  std::exception_ptr failure;
  try {
    hosted = co_await hosting;
  } catch (...) {
    failure = std::current_exception();
  }
  auto joined = co_await joining;
  if (failure) std::rethrow_exception(failure);
  co_return merged(std::move(hosted), std::move(joined));
}

}  // namespace

Task<> MeetingRepository::send(const QString& path, const core::Body& body,
                               const ChatToken& token) {
  return finishing(client_->post<QString>(path, body, {}, chatTokenHeader(token)));
}

Task<> MeetingRepository::mark(const QString& path, bool on, const ChatToken& token) {
  if (on) return send(path, {}, token);
  return finishing(client_->remove<QString>(path, {}, chatTokenHeader(token)));
}

Task<QList<MeetingResponse>> MeetingRepository::getMeetings() {
  const auto list = [this](const QString& whose) {
    return reading(client_->get(u"/meetings/%1/my-meetings"_s.arg(whose)),
                   listOf("meetings", readMeeting));
  };
  return explained(bothLists(list(u"host"_s), list(u"participant"_s)), "Failed to fetch meetings",
                   "fetching meetings");
}
Task<QList<MeetingModel>> MeetingRepository::getPreviousSessions(std::int64_t limit) {
  const kit::QueryItems query{{u"limit"_s, QString::number(limit)}};
  return explained(reading(client_->get(u"/meetings/previous-sessions"_s, query),
                           [](const Json& reply) {
                             QList<MeetingModel> sessions;
                             for (const auto& session : payloadList(reply, "meetings", readMeeting))
                               sessions += MeetingModel::fromResponse(session);
                             return sessions;
                           }),
                   "Failed to load previous meetings", "loading previous meetings");
}
Task<MeetingResponse> MeetingRepository::getMeetingById(QString meeting) {
  constexpr auto refused = "Failed to fetch meeting details";
  const auto client = client_;
  try {
    co_return co_await reading(client->get(ApiEndpoints::meetingById(meeting)),
                               meetingOr("Meeting not found"));
  } catch (const core::ApiException& error) {
    if (error.statusCode != 401 && error.statusCode != 403)
      rethrowExplained(refused, "fetching meeting");
  } catch (...) {
    rethrowExplained(refused, "fetching meeting");
  }
  co_return co_await explained(
      reading(client->get(ApiEndpoints::publicMeeting(meeting)), meetingOr("Invalid meeting link")),
      refused);
}
Task<MeetingResponse> MeetingRepository::createMeeting(const MeetingCreateRequest& request) {
  return meetingFrom(client_->post(u"/meetings"_s, withPlainTimes(request.toJson())),
                     "Failed to create meeting", "creating meeting");
}
Task<MeetingResponse> MeetingRepository::updateMeeting(QString meeting, MeetingChange change) {
  constexpr auto refused = "Failed to update meeting", doing = "updating meeting";
  const auto client = client_;
  const auto changing = client->changing();
  const auto session = client->session();
  const QString path = ApiEndpoints::meetingById(meeting);
  const auto now = co_await meetingFrom(client->get(path), refused, doing);
  // Whoever is signed in by now has not asked for it.
  if (!session.current()) throw core::ApiException(core::textOf(core::Trouble::signedOut));
  co_return co_await meetingFrom(client->put(path, withPlainTimes(change(now).toJson())), refused,
                                 doing);
}
Task<> MeetingRepository::deleteMeeting(Id meeting) {
  return explained(finishing(client_->remove<QString>(ApiEndpoints::meetingById(meeting))),
                   "Failed to delete meeting", "deleting meeting");
}
Task<MeetingResponse> MeetingRepository::startMeeting(Id meeting) {
  return meetingFrom(client_->post(ApiEndpoints::startMeeting(meeting)), "Failed to start meeting",
                     "starting meeting");
}
Task<MeetingResponse> MeetingRepository::stopMeeting(Id meeting) {
  return meetingFrom(client_->post(ApiEndpoints::endMeeting(meeting)), "Failed to stop meeting",
                     "stopping meeting", "Failed to end meeting");
}
Task<MeetingResponse> MeetingRepository::regenerateDialInPin(Id meeting) {
  return meetingFrom(client_->post(ApiEndpoints::regenerateDialInPin(meeting)),
                     "Failed to regenerate the dial-in PIN", "regenerating the dial-in PIN");
}
Task<MeetingResponse> MeetingRepository::startPersonalMeeting() {
  return meetingFrom(client_->post(u"/meetings/personal/start"_s), "Failed to start personal room",
                     "starting personal room");
}
Task<MeetingResponse> MeetingRepository::changePersonalMeetingId(const QString& newId) {
  return meetingFrom(client_->put(u"/meetings/personal/meeting-id"_s, Json{{"meetingId", newId}}),
                     "Failed to change the personal meeting ID", "changing the meeting ID");
}

Task<MeetingResponse> MeetingRepository::validateJoinToken(const QString& tokenOrId) {
  return meetingFrom(client_->get(ApiEndpoints::publicMeeting(tokenOrId)),
                     "Invalid or expired meeting link", "validating meeting link",
                     "Invalid meeting link");
}
Task<MeetingResponse> MeetingRepository::validateMeetingLink(const QString& linkOrId) {
  return validateJoinToken(meetingIdIn(linkOrId));
}
Task<std::optional<QString>> MeetingRepository::checkJoinability(QString meeting) {
  try {
    const auto reply = co_await client_->get(ApiEndpoints::meetingJoinability(meeting));
    if (kit::boolMember(reply.data, "canJoin").value_or(false)) co_return std::nullopt;
    co_return kit::textMember(reply.data, "reason");
  } catch (const std::exception&) {
    co_return std::nullopt;
  }
}

Task<QList<ParticipantResponse>> MeetingRepository::getParticipants(Id meeting) {
  return explained(emptyOn({401, 403}, reading(client_->get(ApiEndpoints::participants(meeting)),
                                               listOf<ParticipantResponse>("participants"))),
                   "Failed to fetch participants", "fetching participants");
}
Task<> MeetingRepository::removeParticipant(Id meeting, const QString& participantId) {
  return explained(
      finishing(client_->remove<QString>(ApiEndpoints::removeParticipant(meeting, participantId))),
      "Failed to remove participant", "removing participant");
}
Task<QString> MeetingRepository::sendInvitations(Id meeting, const QStringList& emails) {
  const Json body{{"emails", writeValue(emails)}, {"sendImmediately", true}};
  return explained(reading(client_->post(ApiEndpoints::sendInvitations(meeting), body),
                           textOr("message", "Invitations sent")),
                   "Failed to send invitations", "sending invitations");
}

Task<QList<MeetingSessionInfo>> MeetingRepository::listSessions(Id meeting) {
  return explained(
      reading(client_->get(ApiEndpoints::meetingSessions(meeting)),
              [](const Json& reply) { return strictList<MeetingSessionInfo>(reply, "sessions"); }),
      "Failed to load sessions");
}
Task<QList<ChatMessageModel>> MeetingRepository::sessionChat(Id meeting, std::int64_t sessionId) {
  return explained(
      reading(client_->get(ApiEndpoints::meetingSessionChat(meeting, sessionId)),
              [](const Json& reply) { return strictList<ChatMessageModel>(reply, "messages"); }),
      "Failed to load session chat");
}
Task<QString> MeetingRepository::exportMeetingChat(Id meeting) {
  return explained(reading(client_->get(ApiEndpoints::chatExport(meeting), exportQuery()),
                           textOr("transcript", "")),
                   "Failed to export chat");
}
Task<QString> MeetingRepository::exportSessionChat(Id meeting, std::int64_t sessionId) {
  return explained(reading(client_->get(ApiEndpoints::meetingSessionChatExport(meeting, sessionId),
                                        exportQuery()),
                           textOr("transcript", "")),
                   "Failed to export session chat");
}

Task<QString> MeetingRepository::requestWaitingRoomEntry(
    Id meeting, const QString& participantName, const std::optional<QString>& guestParticipantId) {
  Json body{{"participantName", participantName}};
  body.update(guestBody(guestParticipantId));
  return explained(reading(client_->post(ApiEndpoints::waitingRoomRequest(meeting), body),
                           textOr("status", "WAITING")),
                   "Failed to request entry");
}
Task<JoinReadiness> MeetingRepository::getJoinReadiness(
    Id meeting, const std::optional<QString>& guestParticipantId) {
  kit::QueryItems query;
  if (guestParticipantId) query += {u"guestParticipantId"_s, *guestParticipantId};
  return explained(reading(client_->get(ApiEndpoints::livekitJoinReadiness(meeting), query),
                           [](const Json& reply) {
                             return JoinReadiness{
                                 kit::boolMember(reply, "canStart").value_or(false),
                                 textOr("readiness", "NOT_STARTED")(reply)};
                           }),
                   "Failed to get join readiness");
}
Task<> MeetingRepository::leaveWaitingRoom(QString meeting,
                                           std::optional<QString> guestParticipantId) {
  try {
    co_await send(ApiEndpoints::waitingRoomLeave(meeting), guestBody(guestParticipantId), {});
  } catch (const std::exception&) {
    // Who is gone cannot be kept waiting.
  }
}
Task<QList<Json>> MeetingRepository::getWaitingRoomList(Id meeting, const ChatToken& token) {
  return explained(
      reading(client_->get(ApiEndpoints::waitingRoomList(meeting), {}, chatTokenHeader(token)),
              [](const Json& reply) { return lenientList<Json>(reply, "waitingParticipants"); }),
      "Failed to load waiting list");
}
Task<> MeetingRepository::admitWaitingParticipant(Id meeting, const QString& participantKey,
                                                  const ChatToken& token) {
  return explained(send(ApiEndpoints::waitingRoomAdmit(meeting),
                        Json{{"participantKey", participantKey}}, token),
                   "Failed to admit participant");
}
Task<> MeetingRepository::denyWaitingParticipant(Id meeting, const QString& participantKey,
                                                 const ChatToken& token) {
  return explained(
      send(ApiEndpoints::waitingRoomDeny(meeting), Json{{"participantKey", participantKey}}, token),
      "Failed to deny participant");
}

Task<QList<LiveParticipant>> MeetingRepository::getLiveRoster(Id meeting) {
  return explained(
      emptyOn({401, 403, 404, 409}, reading(client_->get(ApiEndpoints::liveParticipants(meeting)),
                                            listOf<LiveParticipant>("roster"))),
      "Failed to fetch the participant list", "fetching the participant list");
}
Task<> MeetingRepository::muteParticipant(Id meeting, const QString& identity, bool muted,
                                          const ChatToken& token, const QString& kind) {
  return explained(send(ApiEndpoints::livekitMuteParticipant(meeting, identity),
                        Json{{"muted", muted}, {"kind", kind}}, token),
                   "Failed to mute participant", "muting participant");
}
Task<> MeetingRepository::muteAllParticipants(Id meeting, const ChatToken& token) {
  return explained(send(ApiEndpoints::livekitMuteAll(meeting), {}, token),
                   "Failed to mute all participants", "muting all participants");
}
Task<> MeetingRepository::renameParticipant(Id meeting, const QString& identity,
                                            const QString& name, const ChatToken& token) {
  return explained(
      send(ApiEndpoints::livekitRenameParticipant(meeting, identity), Json{{"name", name}}, token),
      "Failed to rename participant", "renaming participant");
}
Task<> MeetingRepository::kickParticipant(Id meeting, const QString& identity,
                                          const ChatToken& token) {
  return explained(
      finishing(client_->remove<QString>(ApiEndpoints::livekitKickParticipant(meeting, identity),
                                         {}, chatTokenHeader(token))),
      "Failed to kick participant", "kicking participant");
}
Task<> MeetingRepository::stopParticipantScreenShare(Id meeting, const QString& identity,
                                                     const ChatToken& token) {
  return explained(
      send(ApiEndpoints::livekitStopParticipantScreenShare(meeting, identity), {}, token),
      "Failed to stop participant screen share", "stopping screen share");
}
Task<> MeetingRepository::grantCoHost(Id meeting, const QString& canonicalId,
                                      const QString& identity, const QString& displayName) {
  return explained(send(ApiEndpoints::coHosts(meeting),
                        Json{{"targetCanonicalId", canonicalId},
                             {"livekitIdentity", identity},
                             {"displayName", displayName}},
                        {}),
                   "Failed to grant co-host");
}
Task<> MeetingRepository::revokeCoHost(Id meeting, const QString& canonicalId) {
  return explained(
      send(ApiEndpoints::coHostRevoke(meeting), Json{{"canonicalId", canonicalId}}, {}),
      "Failed to revoke co-host");
}

Task<Recording> MeetingRepository::startRecording(Id meeting, const ChatToken& token) {
  return explained(reading(client_->post(ApiEndpoints::livekitRecordingStart(meeting), {}, {},
                                         chatTokenHeader(token)),
                           [](const Json& reply) {
                             const auto& recording = memberOf(reply, "recording");
                             if (recording.is_null())
                               throw Failure(u"Malformed start-recording response"_s);
                             return Recording::fromJson(recording);
                           }),
                   "Failed to start recording");
}
Task<> MeetingRepository::stopRecording(Id meeting, const ChatToken& token) {
  return explained(send(ApiEndpoints::livekitRecordingStop(meeting), {}, token),
                   "Failed to stop recording");
}
Task<QList<Recording>> MeetingRepository::listRecordings(Id meeting) {
  return explained(
      reading(client_->get(ApiEndpoints::livekitRecording(meeting)),
              [](const Json& reply) { return strictList<Recording>(reply, "recordings"); }),
      "Failed to load recordings");
}
Task<> MeetingRepository::downloadRecording(Id meeting, std::int64_t recordingId,
                                            std::shared_ptr<core::Transfer> to) {
  const auto path = ApiEndpoints::livekitRecordingDownload(meeting, recordingId);
  return explained(client_->download(path, {}, std::move(to)), "Failed to download recording");
}
Task<Json> MeetingRepository::localRecordingState(Id meeting, const ChatToken& token) {
  return explained(
      reading(client_->get(ApiEndpoints::localRecording(meeting), {}, chatTokenHeader(token)),
              [](const Json& reply) { return Json(objectIn(reply)); }),
      "Failed to load local recording state");
}
Task<> MeetingRepository::startLocalRecording(Id meeting, const QString& identity,
                                              const QString& displayName, const ChatToken& token) {
  return explained(send(ApiEndpoints::localRecordingStart(meeting),
                        Json{{"livekitIdentity", identity}, {"displayName", displayName}}, token),
                   "Failed to start local recording");
}
Task<> MeetingRepository::stopLocalRecording(Id meeting, const QString& identity,
                                             const ChatToken& token) {
  return explained(
      send(ApiEndpoints::localRecordingStop(meeting), Json{{"livekitIdentity", identity}}, token),
      "Failed to stop local recording");
}
Task<> MeetingRepository::permitLocalRecording(Id meeting, const QString& canonicalId,
                                               const QString& identity, const QString& displayName,
                                               const ChatToken& token) {
  return explained(send(ApiEndpoints::localRecordingPermit(meeting),
                        Json{{"targetCanonicalId", canonicalId},
                             {"livekitIdentity", identity},
                             {"displayName", displayName}},
                        token),
                   "Failed to permit local recording");
}
Task<> MeetingRepository::revokeLocalRecording(Id meeting, const QString& canonicalId,
                                               const ChatToken& token) {
  return explained(
      send(ApiEndpoints::localRecordingRevoke(meeting), Json{{"canonicalId", canonicalId}}, token),
      "Failed to revoke local recording");
}

Task<> MeetingRepository::setChatPermission(Id meeting, const QString& permission,
                                            const ChatToken& token) {
  return explained(finishing(client_->put<QString>(ApiEndpoints::chatPermission(meeting),
                                                   Json{{"chatPermission", permission}},
                                                   chatTokenHeader(token))),
                   "Failed to update chat restriction", "updating chat restriction");
}
Task<> MeetingRepository::pinChatMessage(Id meeting, std::int64_t messageId, bool pinned,
                                         const ChatToken& token) {
  return explained(mark(ApiEndpoints::chatPin(meeting, messageId), pinned, token),
                   "Failed to pin message", "pinning message");
}
Task<> MeetingRepository::bookmarkMessage(Id meeting, std::int64_t messageId, bool bookmarked,
                                          const ChatToken& token) {
  return explained(mark(ApiEndpoints::chatBookmark(meeting, messageId), bookmarked, token),
                   "Failed to bookmark message", "bookmarking message");
}

const kit::Provider<std::shared_ptr<MeetingRepository>> meetingRepositoryProvider{
    "meetingRepository", [](kit::Ref ref) {
      return std::make_shared<MeetingRepository>(ref.read(core::apiClientProvider));
    }};

}  // namespace data

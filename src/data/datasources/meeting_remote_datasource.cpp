/*
 * Turns each meeting operation into one HTTP call through client_ and the reply into a model, a
 * list, a text or mere completion. Calls that return data usually pair the request with a reader,
 * such as one built by listOf, meetingOr or textOr, which runs once the reply is there. Calls that
 * only act go through send, mark or finishing. Many actions in a live meeting also carry a
 * ChatToken as a header. The shared client is the only state used here. Methods written as
 * coroutines take their strings by value, so these stay valid while the call is suspended.
 */
#include "data/datasources/meeting_remote_datasource.h"

#include <QDateTime>

#include "data/failure.h"

using namespace Qt::StringLiterals;

namespace data {
namespace {

using core::ApiEndpoints;
using kit::Json;
using kit::Task;

// Builds a reader for reading() that takes the list under the given key. The lambda keeps only the
// pointer and runs after this function has returned, so the key must be a string literal or live
// as long. The same holds for meetingOr and textOr.
template <typename T>
auto listOf(const char* key) {
  return [key](const Json& reply) { return payloadList<T>(reply, key); };
}

// A meeting may come wrapped; an empty reply is a failure with this text.
auto meetingOr(const char* failure) {
  return [failure](const Json& reply) {
    if (reply.is_null()) throw Failure(QString::fromUtf8(failure));
    // "meeting" is tried before "data", and a wrapper that is missing or holds no object is passed
    // over. So {"data": {...}} yields the inner object, while a bare meeting reaches the last line
    // and is read as it stands.
    for (const auto* wrapper : {"meeting", "data"})
      if (const auto& inner = memberOf(reply, wrapper); inner.is_object())
        return MeetingResponse::fromJson(inner);
    return MeetingResponse::fromJson(reply);
  };
}

// Builds a reader for one text with a default. With key "status" and default "WAITING", a reply of
// {"status": "ADMITTED"} gives "ADMITTED", while a null status leaves "WAITING" in place.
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
  // Keeps what stands before the first dot: "2030-01-05T09:30:00.000Z" becomes
  // "2030-01-05T09:30:00", losing the fraction and the Z behind it. A time without a dot stays
  // unchanged, and a key that holds no text is not touched, so an update does not gain times it
  // never had.
  for (const auto* key : {"scheduledStartTime", "scheduledEndTime"})
    if (const auto time = kit::textMember(request, key)) request[key] = time->section(u'.', 0, 0);
  return request;
}

kit::QueryItems exportQuery() {
  // Qt gives the offset in seconds east of UTC, the query wants minutes. UTC+5:30 is 19800 seconds
  // and gives 330; UTC-3 gives -180. It is the device's offset at the moment of the export.
  const int offset = QDateTime::currentDateTime().offsetFromUtc() / 60;
  return {{u"tzOffsetMinutes"_s, QString::number(offset)}, {u"includeEvents"_s, u"false"_s}};
}

// Without an ID the body is an empty object, not null, so it can be sent as it is or merged into
// another object, as requestWaitingRoomEntry does.
Json guestBody(const std::optional<QString>& guestParticipantId) {
  Json body = Json::object();
  if (guestParticipantId) body["guestParticipantId"] = *guestParticipantId;
  return body;
}

QString meetingIdIn(const QString& linkOrId) {
  const auto typed = linkOrId.trimmed();
  const auto link = kit::Uri::parse(typed);
  // Anything without a scheme, a host and a path is taken for an ID already and returned without
  // its surrounding blanks, so "123-456" passes through unchanged.
  if (!link || link->scheme.isEmpty() || link->host.isEmpty() || link->pathSegments.isEmpty())
    return typed;
  const auto join = link->pathSegments.indexOf(u"join"_s);
  // The segment after "join" wins: the path /join/abc/lobby has "join" at 0 and gives "abc". The
  // size test keeps the index in range when "join" comes last; then, as when there is no "join",
  // the last segment is taken.
  return join >= 0 && join + 1 < link->pathSegments.size() ? link->pathSegments[join + 1]
                                                           : link->pathSegments.last();
}

}  // namespace

// The common path for actions sent by POST. The reply is asked for as text and not passed on, so
// the caller learns only that the call finished or failed. Calls that need no token pass an empty
// one.
Task<> MeetingRemoteDatasource::send(const QString& path, const core::Body& body,
                                     const ChatToken& token) {
  return finishing(client_->post<QString>(path, body, {}, chatTokenHeader(token)));
}

// Sets or clears something at one path: on is a POST without a body, off is a DELETE. The caller
// passes the state it wants, not a request to toggle.
Task<> MeetingRemoteDatasource::mark(const QString& path, bool on, const ChatToken& token) {
  if (on) return send(path, {}, token);
  return finishing(client_->remove<QString>(path, {}, chatTokenHeader(token)));
}

Task<QList<MeetingResponse>> MeetingRemoteDatasource::getHostMeetings() {
  return reading(client_->get(u"/meetings/host/my-meetings"_s),
                 listOf<MeetingResponse>("meetings"));
}
Task<QList<MeetingResponse>> MeetingRemoteDatasource::getParticipantMeetings() {
  return reading(client_->get(u"/meetings/participant/my-meetings"_s),
                 listOf<MeetingResponse>("meetings"));
}
Task<QList<MeetingResponse>> MeetingRemoteDatasource::getPreviousSessions(std::int64_t limit) {
  return reading(
      client_->get(u"/meetings/previous-sessions"_s, {{u"limit"_s, QString::number(limit)}}),
      listOf<MeetingResponse>("meetings"));
}
Task<MeetingResponse> MeetingRemoteDatasource::getMeetingById(Id meeting) {
  return reading(client_->get(ApiEndpoints::meetingById(meeting)), meetingOr("Meeting not found"));
}
// The schedule times must pass through withPlainTimes before they are sent, here and in
// updateMeeting; any new call that sends them needs the same step.
Task<MeetingResponse> MeetingRemoteDatasource::createMeeting(const MeetingCreateRequest& request) {
  return reading(client_->post(u"/meetings"_s, withPlainTimes(request.toJson())),
                 meetingOr("Failed to create meeting"));
}
Task<MeetingResponse> MeetingRemoteDatasource::updateMeeting(Id meeting,
                                                             const MeetingUpdateRequest& request) {
  return reading(client_->put(ApiEndpoints::meetingById(meeting), withPlainTimes(request.toJson())),
                 meetingOr("Failed to update meeting"));
}
Task<> MeetingRemoteDatasource::deleteMeeting(Id meeting) {
  return finishing(client_->remove<QString>(ApiEndpoints::meetingById(meeting)));
}
Task<MeetingResponse> MeetingRemoteDatasource::startMeeting(Id meeting) {
  return reading(client_->post(ApiEndpoints::startMeeting(meeting)),
                 meetingOr("Failed to start meeting"));
}
Task<MeetingResponse> MeetingRemoteDatasource::stopMeeting(Id meeting) {
  return reading(client_->post(ApiEndpoints::endMeeting(meeting)),
                 meetingOr("Failed to end meeting"));
}
Task<MeetingResponse> MeetingRemoteDatasource::regenerateDialInPin(Id meeting) {
  return reading(client_->post(ApiEndpoints::regenerateDialInPin(meeting)),
                 meetingOr("Failed to regenerate the dial-in PIN"));
}
// No ID goes out with this call, so the returned meeting is what tells the caller which room was
// started.
Task<MeetingResponse> MeetingRemoteDatasource::startPersonalMeeting() {
  return reading(client_->post(u"/meetings/personal/start"_s),
                 meetingOr("Failed to start personal room"));
}
Task<MeetingResponse> MeetingRemoteDatasource::changePersonalMeetingId(const QString& newId) {
  return reading(client_->put(u"/meetings/personal/meeting-id"_s, Json{{"meetingId", newId}}),
                 meetingOr("Failed to change the personal meeting ID"));
}

Task<MeetingResponse> MeetingRemoteDatasource::validateJoinToken(const QString& tokenOrId) {
  return reading(client_->get(ApiEndpoints::publicMeeting(tokenOrId)),
                 meetingOr("Invalid meeting link"));
}
// Cuts a pasted link down to its ID first, because validateJoinToken puts its argument straight
// into the endpoint's path. A bare ID works here too.
Task<MeetingResponse> MeetingRemoteDatasource::validateMeetingLink(const QString& linkOrId) {
  return validateJoinToken(meetingIdIn(linkOrId));
}
// Returns the reason why joining is refused, or nullopt when there is none to give. {"canJoin":
// false, "reason": "meeting_not_started"} gives "meeting_not_started". A missing canJoin counts as
// false, but without a reason the result is still nullopt. So nullopt means no known objection,
// not a confirmed permission.
Task<std::optional<QString>> MeetingRemoteDatasource::checkJoinability(QString meeting) {
  try {
    const auto reply = co_await client_->get(ApiEndpoints::meetingJoinability(meeting));
    if (kit::boolMember(reply.data, "canJoin").value_or(false)) co_return std::nullopt;
    co_return kit::textMember(reply.data, "reason");
  } catch (const std::exception&) {
    // A check that fails raises no objection either; the caller cannot tell this case from a
    // meeting open to join.
    co_return std::nullopt;
  }
}

Task<QList<ParticipantResponse>> MeetingRemoteDatasource::getParticipants(Id meeting) {
  return reading(client_->get(ApiEndpoints::participants(meeting)),
                 listOf<ParticipantResponse>("participants"));
}
Task<> MeetingRemoteDatasource::removeParticipant(Id meeting, const QString& participantId) {
  return finishing(
      client_->remove<QString>(ApiEndpoints::removeParticipant(meeting, participantId)));
}
// The invitations are always requested for immediate sending. The result is the service's own
// message, or the default text when the reply has none.
Task<QString> MeetingRemoteDatasource::sendInvitations(Id meeting, const QStringList& emails) {
  const Json body{{"emails", writeValue(emails)}, {"sendImmediately", true}};
  return reading(client_->post(ApiEndpoints::sendInvitations(meeting), body),
                 textOr("message", "Invitations sent"));
}

Task<QList<MeetingSessionInfo>> MeetingRemoteDatasource::listSessions(Id meeting) {
  return reading(client_->get(ApiEndpoints::meetingSessions(meeting)), [](const Json& reply) {
    return strictList<MeetingSessionInfo>(reply, "sessions");
  });
}
Task<QList<ChatMessageModel>> MeetingRemoteDatasource::sessionChat(Id meeting,
                                                                   std::int64_t sessionId) {
  return reading(client_->get(ApiEndpoints::meetingSessionChat(meeting, sessionId)),
                 [](const Json& reply) { return strictList<ChatMessageModel>(reply, "messages"); });
}
// A reply without a transcript yields the default text and not a failure, here and in
// exportSessionChat.
Task<QString> MeetingRemoteDatasource::exportMeetingChat(Id meeting) {
  return reading(client_->get(ApiEndpoints::chatExport(meeting), exportQuery()),
                 textOr("transcript", ""));
}
Task<QString> MeetingRemoteDatasource::exportSessionChat(Id meeting, std::int64_t sessionId) {
  return reading(
      client_->get(ApiEndpoints::meetingSessionChatExport(meeting, sessionId), exportQuery()),
      textOr("transcript", ""));
}

Task<QString> MeetingRemoteDatasource::requestWaitingRoomEntry(
    Id meeting, const QString& participantName, const std::optional<QString>& guestParticipantId) {
  Json body{{"participantName", participantName}};
  // Adds guestParticipantId beside the name when there is one; otherwise the merge changes nothing
  // and only the name is sent.
  body.update(guestBody(guestParticipantId));
  // A reply that names no status counts as "WAITING", so silence is not mistaken for being let in.
  return reading(client_->post(ApiEndpoints::waitingRoomRequest(meeting), body),
                 textOr("status", "WAITING"));
}
// The guest's ID travels in the query here, since a GET is used, and is left out when there is
// none. Both parts of the result fall back to the cautious side: an empty object gives canStart
// false and "NOT_STARTED".
Task<JoinReadiness> MeetingRemoteDatasource::getJoinReadiness(
    Id meeting, const std::optional<QString>& guestParticipantId) {
  kit::QueryItems query;
  if (guestParticipantId) query += {u"guestParticipantId"_s, *guestParticipantId};
  return reading(client_->get(ApiEndpoints::livekitJoinReadiness(meeting), query),
                 [](const Json& reply) {
                   return JoinReadiness{kit::boolMember(reply, "canStart").value_or(false),
                                        textOr("readiness", "NOT_STARTED")(reply)};
                 });
}
Task<> MeetingRemoteDatasource::leaveWaitingRoom(QString meeting,
                                                 std::optional<QString> guestParticipantId) {
  try {
    // The call must be awaited inside the try. Returning the task from send instead would let its
    // failure reach the caller, past the catch below.
    co_await send(ApiEndpoints::waitingRoomLeave(meeting), guestBody(guestParticipantId), {});
  } catch (const std::exception&) {
    // Who is gone cannot be kept waiting.
  }
}
// The entries stay raw JSON, as in getLiveRoster, so the caller has to check the members it reads
// from them.
Task<QList<Json>> MeetingRemoteDatasource::getWaitingRoomList(Id meeting, const ChatToken& token) {
  return reading(client_->get(ApiEndpoints::waitingRoomList(meeting), {}, chatTokenHeader(token)),
                 [](const Json& reply) { return lenientList<Json>(reply, "waitingParticipants"); });
}
Task<> MeetingRemoteDatasource::admitWaitingParticipant(Id meeting, const QString& participantKey,
                                                        const ChatToken& token) {
  return send(ApiEndpoints::waitingRoomAdmit(meeting), Json{{"participantKey", participantKey}},
              token);
}
Task<> MeetingRemoteDatasource::denyWaitingParticipant(Id meeting, const QString& participantKey,
                                                       const ChatToken& token) {
  return send(ApiEndpoints::waitingRoomDeny(meeting), Json{{"participantKey", participantKey}},
              token);
}

Task<QList<Json>> MeetingRemoteDatasource::getLiveRoster(Id meeting) {
  return reading(client_->get(ApiEndpoints::liveParticipants(meeting)), listOf<Json>("roster"));
}
// One endpoint both mutes and unmutes: the direction is in the "muted" member of the body, not in
// the HTTP method as with mark.
Task<> MeetingRemoteDatasource::muteParticipant(Id meeting, const QString& identity, bool muted,
                                                const QString& kind, const ChatToken& token) {
  return send(ApiEndpoints::livekitMuteParticipant(meeting, identity),
              Json{{"muted", muted}, {"kind", kind}}, token);
}
Task<> MeetingRemoteDatasource::muteAllParticipants(Id meeting, const ChatToken& token) {
  return send(ApiEndpoints::livekitMuteAll(meeting), {}, token);
}
Task<> MeetingRemoteDatasource::renameParticipant(Id meeting, const QString& identity,
                                                  const QString& name, const ChatToken& token) {
  return send(ApiEndpoints::livekitRenameParticipant(meeting, identity), Json{{"name", name}},
              token);
}
// The false picks the DELETE branch of mark, which is what removes the participant; true would
// send a POST to the same path.
Task<> MeetingRemoteDatasource::kickParticipant(Id meeting, const QString& identity,
                                                const ChatToken& token) {
  return mark(ApiEndpoints::livekitKickParticipant(meeting, identity), false, token);
}
Task<> MeetingRemoteDatasource::stopParticipantScreenShare(Id meeting, const QString& identity,
                                                           const ChatToken& token) {
  return send(ApiEndpoints::livekitStopParticipantScreenShare(meeting, identity), {}, token);
}
// Granting names the person "targetCanonicalId", revoking names them "canonicalId".
// permitLocalRecording and revokeLocalRecording differ in the same way, so the bodies cannot be
// swapped. Both co-host calls go out without a chat token.
Task<> MeetingRemoteDatasource::grantCoHost(Id meeting, const QString& canonicalId,
                                            const QString& identity, const QString& displayName) {
  return send(ApiEndpoints::coHosts(meeting),
              Json{{"targetCanonicalId", canonicalId},
                   {"livekitIdentity", identity},
                   {"displayName", displayName}},
              {});
}
Task<> MeetingRemoteDatasource::revokeCoHost(Id meeting, const QString& canonicalId) {
  return send(ApiEndpoints::coHostRevoke(meeting), Json{{"canonicalId", canonicalId}}, {});
}

Task<Recording> MeetingRemoteDatasource::startRecording(Id meeting, const ChatToken& token) {
  // The two empty arguments hold the places of the body and the argument after it, so that the
  // token lands in the header argument.
  return reading(
      client_->post(ApiEndpoints::livekitRecordingStart(meeting), {}, {}, chatTokenHeader(token)),
      [](const Json& reply) {
        // Unlike meetingOr, this accepts only the wrapped form: a reply that is itself a
        // recording, without a "recording" member, ends in the Failure.
        const auto& recording = memberOf(reply, "recording");
        if (recording.is_null()) throw Failure(u"Malformed start-recording response"_s);
        return Recording::fromJson(recording);
      });
}
Task<> MeetingRemoteDatasource::stopRecording(Id meeting, const ChatToken& token) {
  return send(ApiEndpoints::livekitRecordingStop(meeting), {}, token);
}
Task<QList<Recording>> MeetingRemoteDatasource::listRecordings(Id meeting) {
  return reading(client_->get(ApiEndpoints::livekitRecording(meeting)),
                 [](const Json& reply) { return strictList<Recording>(reply, "recordings"); });
}
// Asks for the reply as bytes, so no JSON reader is involved, and holds the whole recording in
// memory at once. A failure of the request leaves through co_await to the caller.
Task<QByteArray> MeetingRemoteDatasource::downloadRecording(QString meeting,
                                                            std::int64_t recordingId) {
  const auto path = ApiEndpoints::livekitRecordingDownload(meeting, recordingId);
  const auto reply = co_await client_->get<QByteArray>(path);
  co_return reply.data;
}
Task<Json> MeetingRemoteDatasource::localRecordingState(Id meeting, const ChatToken& token) {
  return reading(client_->get(ApiEndpoints::localRecording(meeting), {}, chatTokenHeader(token)),
                 [](const Json& reply) { return Json(objectIn(reply)); });
}
Task<> MeetingRemoteDatasource::startLocalRecording(Id meeting, const QString& identity,
                                                    const QString& displayName,
                                                    const ChatToken& token) {
  return send(ApiEndpoints::localRecordingStart(meeting),
              Json{{"livekitIdentity", identity}, {"displayName", displayName}}, token);
}
// Only the identity is sent to stop; the display name is needed just for the start.
Task<> MeetingRemoteDatasource::stopLocalRecording(Id meeting, const QString& identity,
                                                   const ChatToken& token) {
  return send(ApiEndpoints::localRecordingStop(meeting), Json{{"livekitIdentity", identity}},
              token);
}
Task<> MeetingRemoteDatasource::permitLocalRecording(Id meeting, const QString& canonicalId,
                                                     const QString& identity,
                                                     const QString& displayName,
                                                     const ChatToken& token) {
  return send(ApiEndpoints::localRecordingPermit(meeting),
              Json{{"targetCanonicalId", canonicalId},
                   {"livekitIdentity", identity},
                   {"displayName", displayName}},
              token);
}
Task<> MeetingRemoteDatasource::revokeLocalRecording(Id meeting, const QString& canonicalId,
                                                     const ChatToken& token) {
  return send(ApiEndpoints::localRecordingRevoke(meeting), Json{{"canonicalId", canonicalId}},
              token);
}

Task<> MeetingRemoteDatasource::setChatPermission(Id meeting, const QString& permission,
                                                  const ChatToken& token) {
  // This is a PUT, so it cannot go through send, which always posts. Here the header is the third
  // argument, while post takes it as the fourth.
  return finishing(client_->put<QString>(ApiEndpoints::chatPermission(meeting),
                                         Json{{"chatPermission", permission}},
                                         chatTokenHeader(token)));
}
// Pinning and unpinning share one path, as do setting and clearing a bookmark; the flag chooses
// between POST and DELETE in mark.
Task<> MeetingRemoteDatasource::pinChatMessage(Id meeting, std::int64_t messageId, bool pinned,
                                               const ChatToken& token) {
  return mark(ApiEndpoints::chatPin(meeting, messageId), pinned, token);
}
Task<> MeetingRemoteDatasource::bookmarkMessage(Id meeting, std::int64_t messageId, bool bookmarked,
                                                const ChatToken& token) {
  return mark(ApiEndpoints::chatBookmark(meeting, messageId), bookmarked, token);
}

const kit::Provider<std::shared_ptr<MeetingRemoteDatasource>> meetingRemoteDatasourceProvider{
    "meetingRemoteDatasource", [](kit::Ref ref) {
      return std::make_shared<MeetingRemoteDatasource>(ref.read(core::apiClientProvider));
    }};

}  // namespace data

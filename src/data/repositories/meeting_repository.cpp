#include "data/repositories/meeting_repository.h"

#include <algorithm>

#include <QHash>

#include "data/repositories/refusals.h"

using namespace Qt::StringLiterals;

namespace data {
namespace {

using kit::Task;

constexpr StatusText meetingTexts[] = {
    {400, "Invalid request. Please check your input."},
    {401, "You are not authorized. Please log in again.", true},
    {402, "Not included in your plan."},
    {403, "You do not have permission to perform this action."},
    {404, "Meeting not found."},
    {409, "A conflict occurred. The meeting may have been modified."},
    {422, "Validation failed. Please check your input."},
    {500, "Server error. Please try again later.", true},
    {502, "Server error. Please try again later.", true},
    {503, "Server error. Please try again later.", true},
};

// Inside a catch block: throws the error again with a text to show. `doing` names what was being
// done, for errors that are no refusal; without it they stay as they are.
[[noreturn]] void rethrowExplained(const char* refused, const char* doing) {
  try {
    throw;
  } catch (const core::ApiException& error) {
    const QString text = refusalText(error, meetingTexts, refused);
    if (error.statusCode.value_or(500) >= 500) throw Unavailable(text);
    throw Failure(text);
  } catch (const std::exception&) {
    if (!doing) throw;
    throw Failure(u"Unexpected error while "_s + QString::fromUtf8(doing) + u": "_s +
                  unexpectedErrorText());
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

template <typename T, typename Convert>
auto converted(Task<QList<T>> call, Convert convert) -> Task<QList<decltype(convert(T()))>> {
  const auto items = co_await call;
  QList<decltype(convert(T()))> results;
  for (const auto& item : items) results += convert(item);
  co_return results;
}

// A meeting in both lists stands once, as its later record.
QList<MeetingResponse> merged(const QList<MeetingResponse>& hosted,
                              const QList<MeetingResponse>& joined) {
  QList<MeetingResponse> meetings;
  QHash<QString, qsizetype> places;
  for (const auto& meeting : hosted + joined) {
    const auto place = places.constFind(meeting.meetingUuid);
    if (place != places.constEnd()) {
      meetings[*place] = meeting;
    } else {
      places.insert(meeting.meetingUuid, meetings.size());
      meetings += meeting;
    }
  }
  std::ranges::stable_sort(meetings, [](const auto& a, const auto& b) {
    return a.scheduledStartTime.isAfter(b.scheduledStartTime);
  });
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
  const auto joined = co_await joining;
  if (failure) std::rethrow_exception(failure);
  co_return merged(hosted, joined);
}

}  // namespace

Task<QList<MeetingResponse>> MeetingRepository::getMeetings() {
  return explained(bothLists(remote_->getHostMeetings(), remote_->getParticipantMeetings()),
                   "Failed to fetch meetings", "fetching meetings");
}
Task<QList<MeetingModel>> MeetingRepository::getPreviousSessions(std::int64_t limit) {
  return explained(converted(remote_->getPreviousSessions(limit), MeetingModel::fromResponse),
                   "Failed to load previous meetings", "loading previous meetings");
}
Task<MeetingResponse> MeetingRepository::getMeetingById(QString meeting) {
  constexpr auto refused = "Failed to fetch meeting details";
  const auto remote = remote_;
  try {
    co_return co_await remote->getMeetingById(meeting);
  } catch (const core::ApiException& error) {
    if (error.statusCode != 401 && error.statusCode != 403)
      rethrowExplained(refused, "fetching meeting");
  } catch (...) {
    rethrowExplained(refused, "fetching meeting");
  }
  co_return co_await explained(remote->validateJoinToken(meeting), refused);
}
Task<MeetingResponse> MeetingRepository::createMeeting(const MeetingCreateRequest& request) {
  return explained(remote_->createMeeting(request), "Failed to create meeting", "creating meeting");
}
Task<MeetingResponse> MeetingRepository::updateMeeting(Id meeting,
                                                       const MeetingUpdateRequest& request) {
  return explained(remote_->updateMeeting(meeting, request), "Failed to update meeting",
                   "updating meeting");
}
Task<> MeetingRepository::deleteMeeting(Id meeting) {
  return explained(remote_->deleteMeeting(meeting), "Failed to delete meeting", "deleting meeting");
}
Task<MeetingResponse> MeetingRepository::startMeeting(Id meeting) {
  return explained(remote_->startMeeting(meeting), "Failed to start meeting", "starting meeting");
}
Task<MeetingResponse> MeetingRepository::stopMeeting(Id meeting) {
  return explained(remote_->stopMeeting(meeting), "Failed to stop meeting", "stopping meeting");
}
Task<MeetingResponse> MeetingRepository::regenerateDialInPin(Id meeting) {
  return explained(remote_->regenerateDialInPin(meeting), "Failed to regenerate the dial-in PIN",
                   "regenerating the dial-in PIN");
}
Task<MeetingResponse> MeetingRepository::startPersonalMeeting() {
  return explained(remote_->startPersonalMeeting(), "Failed to start personal room",
                   "starting personal room");
}
Task<MeetingResponse> MeetingRepository::changePersonalMeetingId(const QString& newId) {
  return explained(remote_->changePersonalMeetingId(newId),
                   "Failed to change the personal meeting ID", "changing the meeting ID");
}

Task<MeetingResponse> MeetingRepository::validateJoinToken(const QString& tokenOrId) {
  return explained(remote_->validateJoinToken(tokenOrId), "Invalid or expired meeting link",
                   "validating meeting link");
}
Task<MeetingResponse> MeetingRepository::validateMeetingLink(const QString& linkOrId) {
  return explained(remote_->validateMeetingLink(linkOrId), "Invalid or expired meeting link",
                   "validating meeting link");
}
Task<std::optional<QString>> MeetingRepository::checkJoinability(Id meeting) {
  return remote_->checkJoinability(meeting);
}

Task<QList<ParticipantResponse>> MeetingRepository::getParticipants(Id meeting) {
  return explained(emptyOn({401, 403}, remote_->getParticipants(meeting)),
                   "Failed to fetch participants", "fetching participants");
}
Task<> MeetingRepository::removeParticipant(Id meeting, const QString& participantId) {
  return explained(remote_->removeParticipant(meeting, participantId),
                   "Failed to remove participant", "removing participant");
}
Task<QString> MeetingRepository::sendInvitations(Id meeting, const QStringList& emails) {
  return explained(remote_->sendInvitations(meeting, emails), "Failed to send invitations",
                   "sending invitations");
}

Task<QList<MeetingSessionInfo>> MeetingRepository::listSessions(Id meeting) {
  return explained(remote_->listSessions(meeting), "Failed to load sessions");
}
Task<QList<ChatMessageModel>> MeetingRepository::sessionChat(Id meeting, std::int64_t sessionId) {
  return explained(remote_->sessionChat(meeting, sessionId), "Failed to load session chat");
}
Task<QString> MeetingRepository::exportMeetingChat(Id meeting) {
  return explained(remote_->exportMeetingChat(meeting), "Failed to export chat");
}
Task<QString> MeetingRepository::exportSessionChat(Id meeting, std::int64_t sessionId) {
  return explained(remote_->exportSessionChat(meeting, sessionId), "Failed to export session chat");
}

Task<QString> MeetingRepository::requestWaitingRoomEntry(
    Id meeting, const QString& participantName, const std::optional<QString>& guestParticipantId) {
  return explained(remote_->requestWaitingRoomEntry(meeting, participantName, guestParticipantId),
                   "Failed to request entry");
}
Task<JoinReadiness> MeetingRepository::getJoinReadiness(
    Id meeting, const std::optional<QString>& guestParticipantId) {
  return explained(remote_->getJoinReadiness(meeting, guestParticipantId),
                   "Failed to get join readiness");
}
Task<> MeetingRepository::leaveWaitingRoom(Id meeting,
                                           const std::optional<QString>& guestParticipantId) {
  return remote_->leaveWaitingRoom(meeting, guestParticipantId);
}
Task<QList<kit::Json>> MeetingRepository::getWaitingRoomList(Id meeting, const ChatToken& token) {
  return explained(remote_->getWaitingRoomList(meeting, token), "Failed to load waiting list");
}
Task<> MeetingRepository::admitWaitingParticipant(Id meeting, const QString& participantKey,
                                                  const ChatToken& token) {
  return explained(remote_->admitWaitingParticipant(meeting, participantKey, token),
                   "Failed to admit participant");
}
Task<> MeetingRepository::denyWaitingParticipant(Id meeting, const QString& participantKey,
                                                 const ChatToken& token) {
  return explained(remote_->denyWaitingParticipant(meeting, participantKey, token),
                   "Failed to deny participant");
}

Task<QList<LiveParticipant>> MeetingRepository::getLiveRoster(Id meeting) {
  return explained(converted(emptyOn({401, 403, 404, 409}, remote_->getLiveRoster(meeting)),
                             LiveParticipant::fromJson),
                   "Failed to fetch the participant list", "fetching the participant list");
}
Task<> MeetingRepository::muteParticipant(Id meeting, const QString& identity, bool muted,
                                          const ChatToken& token, const QString& kind) {
  return explained(remote_->muteParticipant(meeting, identity, muted, kind, token),
                   "Failed to mute participant", "muting participant");
}
Task<> MeetingRepository::muteAllParticipants(Id meeting, const ChatToken& token) {
  return explained(remote_->muteAllParticipants(meeting, token), "Failed to mute all participants",
                   "muting all participants");
}
Task<> MeetingRepository::renameParticipant(Id meeting, const QString& identity,
                                            const QString& name, const ChatToken& token) {
  return explained(remote_->renameParticipant(meeting, identity, name, token),
                   "Failed to rename participant", "renaming participant");
}
Task<> MeetingRepository::kickParticipant(Id meeting, const QString& identity,
                                          const ChatToken& token) {
  return explained(remote_->kickParticipant(meeting, identity, token), "Failed to kick participant",
                   "kicking participant");
}
Task<> MeetingRepository::stopParticipantScreenShare(Id meeting, const QString& identity,
                                                     const ChatToken& token) {
  return explained(remote_->stopParticipantScreenShare(meeting, identity, token),
                   "Failed to stop participant screen share", "stopping screen share");
}
Task<> MeetingRepository::grantCoHost(Id meeting, const QString& canonicalId,
                                      const QString& identity, const QString& displayName) {
  return explained(remote_->grantCoHost(meeting, canonicalId, identity, displayName),
                   "Failed to grant co-host");
}
Task<> MeetingRepository::revokeCoHost(Id meeting, const QString& canonicalId) {
  return explained(remote_->revokeCoHost(meeting, canonicalId), "Failed to revoke co-host");
}

Task<Recording> MeetingRepository::startRecording(Id meeting, const ChatToken& token) {
  return explained(remote_->startRecording(meeting, token), "Failed to start recording");
}
Task<> MeetingRepository::stopRecording(Id meeting, const ChatToken& token) {
  return explained(remote_->stopRecording(meeting, token), "Failed to stop recording");
}
Task<QList<Recording>> MeetingRepository::listRecordings(Id meeting) {
  return explained(remote_->listRecordings(meeting), "Failed to load recordings");
}
Task<QByteArray> MeetingRepository::downloadRecording(Id meeting, std::int64_t recordingId) {
  return explained(remote_->downloadRecording(meeting, recordingId),
                   "Failed to download recording");
}
Task<kit::Json> MeetingRepository::localRecordingState(Id meeting, const ChatToken& token) {
  return explained(remote_->localRecordingState(meeting, token),
                   "Failed to load local recording state");
}
Task<> MeetingRepository::startLocalRecording(Id meeting, const QString& identity,
                                              const QString& displayName, const ChatToken& token) {
  return explained(remote_->startLocalRecording(meeting, identity, displayName, token),
                   "Failed to start local recording");
}
Task<> MeetingRepository::stopLocalRecording(Id meeting, const QString& identity,
                                             const ChatToken& token) {
  return explained(remote_->stopLocalRecording(meeting, identity, token),
                   "Failed to stop local recording");
}
Task<> MeetingRepository::permitLocalRecording(Id meeting, const QString& canonicalId,
                                               const QString& identity, const QString& displayName,
                                               const ChatToken& token) {
  return explained(
      remote_->permitLocalRecording(meeting, canonicalId, identity, displayName, token),
      "Failed to permit local recording");
}
Task<> MeetingRepository::revokeLocalRecording(Id meeting, const QString& canonicalId,
                                               const ChatToken& token) {
  return explained(remote_->revokeLocalRecording(meeting, canonicalId, token),
                   "Failed to revoke local recording");
}

Task<> MeetingRepository::setChatPermission(Id meeting, const QString& permission,
                                            const ChatToken& token) {
  return explained(remote_->setChatPermission(meeting, permission, token),
                   "Failed to update chat restriction", "updating chat restriction");
}
Task<> MeetingRepository::pinChatMessage(Id meeting, std::int64_t messageId, bool pinned,
                                         const ChatToken& token) {
  return explained(remote_->pinChatMessage(meeting, messageId, pinned, token),
                   "Failed to pin message", "pinning message");
}
Task<> MeetingRepository::bookmarkMessage(Id meeting, std::int64_t messageId, bool bookmarked,
                                          const ChatToken& token) {
  return explained(remote_->bookmarkMessage(meeting, messageId, bookmarked, token),
                   "Failed to bookmark message", "bookmarking message");
}

const kit::Provider<std::shared_ptr<MeetingRepository>> meetingRepositoryProvider{
    "meetingRepository", [](kit::Ref ref) {
      return std::make_shared<MeetingRepository>(ref.read(meetingRemoteDatasourceProvider));
    }};

}  // namespace data

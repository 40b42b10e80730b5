// The way to everything that concerns meetings. Errors come with a text to show: a Failure, whose
// text is "plan_limit|…" when the plan does not allow it.
#pragma once

#include "data/models/chat.h"
#include "data/models/meeting.h"
#include "data/models/meeting_requests.h"
#include "data/models/meeting_session.h"
#include "data/repositories/replies.h"

namespace data {

struct JoinReadiness {
  bool canStart = false;
  QString readiness;  // "NOT_STARTED", …
  friend bool operator==(const JoinReadiness&, const JoinReadiness&) = default;
};

class MeetingRepository {
 public:
  template <typename T = void>
  using Task = kit::Task<T>;
  using Json = kit::Json;
  using Id = const QString&;  // of a meeting, where nothing else is said

  explicit MeetingRepository(std::shared_ptr<core::ApiClient> client)
      : client_(std::move(client)) {}

  // Meetings and the personal room
  Task<QList<MeetingResponse>> getMeetings();  // hosted and joined, the latest first
  Task<QList<MeetingModel>> getPreviousSessions(std::int64_t limit);
  Task<MeetingResponse> getMeetingById(QString meeting);  // what is public of it, for a guest
  Task<MeetingResponse> createMeeting(const MeetingCreateRequest& request);
  Task<MeetingResponse> updateMeeting(QString meeting, MeetingChange change);
  Task<> deleteMeeting(Id meeting);
  Task<MeetingResponse> startMeeting(Id meeting);
  Task<MeetingResponse> stopMeeting(Id meeting);
  Task<MeetingResponse> regenerateDialInPin(Id meeting);
  Task<MeetingResponse> startPersonalMeeting();
  Task<MeetingResponse> changePersonalMeetingId(const QString& newId);

  // Look-ups that need no account
  Task<MeetingResponse> validateJoinToken(const QString& tokenOrId);
  Task<MeetingResponse> validateMeetingLink(const QString& linkOrId);
  // Why a meeting cannot be joined now; none when it can, or when nobody knows. Never fails.
  Task<std::optional<QString>> checkJoinability(QString meeting);

  // Invitees
  Task<QList<ParticipantResponse>> getParticipants(Id meeting);  // none for who may not see them
  Task<> removeParticipant(Id meeting, const QString& participantId);
  Task<QString> sendInvitations(Id meeting, const QStringList& emails);

  // Held sessions and their chat
  Task<QList<MeetingSessionInfo>> listSessions(Id meeting);
  Task<QList<ChatMessageModel>> sessionChat(Id meeting, std::int64_t sessionId);
  Task<QString> exportMeetingChat(Id meeting);
  Task<QString> exportSessionChat(Id meeting, std::int64_t sessionId);

  // Waiting room
  Task<QString> requestWaitingRoomEntry(Id meeting, const QString& participantName,
                                        const std::optional<QString>& guestParticipantId);
  Task<JoinReadiness> getJoinReadiness(Id meeting,
                                       const std::optional<QString>& guestParticipantId);
  Task<> leaveWaitingRoom(QString meeting, std::optional<QString> guestParticipantId);
  Task<QList<Json>> getWaitingRoomList(Id meeting, const ChatToken& token);
  Task<> admitWaitingParticipant(Id meeting, const QString& participantKey, const ChatToken& token);
  Task<> denyWaitingParticipant(Id meeting, const QString& participantKey, const ChatToken& token);

  // People in the media room; `kind` is "audio" or "video"
  Task<QList<LiveParticipant>> getLiveRoster(Id meeting);  // none when there is no room
  Task<> muteParticipant(Id meeting, const QString& identity, bool muted, const ChatToken& token,
                         const QString& kind = QStringLiteral("audio"));
  Task<> muteAllParticipants(Id meeting, const ChatToken& token);
  Task<> renameParticipant(Id meeting, const QString& identity, const QString& name,
                           const ChatToken& token);
  Task<> kickParticipant(Id meeting, const QString& identity, const ChatToken& token);
  Task<> stopParticipantScreenShare(Id meeting, const QString& identity, const ChatToken& token);
  Task<> grantCoHost(Id meeting, const QString& canonicalId, const QString& identity,
                     const QString& displayName);
  Task<> revokeCoHost(Id meeting, const QString& canonicalId);

  // Recording
  Task<Recording> startRecording(Id meeting, const ChatToken& token);
  Task<> stopRecording(Id meeting, const ChatToken& token);
  Task<QList<Recording>> listRecordings(Id meeting);
  Task<> downloadRecording(Id meeting, std::int64_t recordingId,
                           std::shared_ptr<core::Transfer> to);
  Task<Json> localRecordingState(Id meeting, const ChatToken& token);
  Task<> startLocalRecording(Id meeting, const QString& identity, const QString& displayName,
                             const ChatToken& token);
  Task<> stopLocalRecording(Id meeting, const QString& identity, const ChatToken& token);
  Task<> permitLocalRecording(Id meeting, const QString& canonicalId, const QString& identity,
                              const QString& displayName, const ChatToken& token);
  Task<> revokeLocalRecording(Id meeting, const QString& canonicalId, const ChatToken& token);

  // Chat moderation
  Task<> setChatPermission(Id meeting, const QString& permission, const ChatToken& token = {});
  Task<> pinChatMessage(Id meeting, std::int64_t messageId, bool pinned, const ChatToken& token);
  Task<> bookmarkMessage(Id meeting, std::int64_t messageId, bool bookmarked,
                         const ChatToken& token);

 private:
  Task<> send(const QString& path, const core::Body& body, const ChatToken& token);
  Task<> mark(const QString& path, bool on, const ChatToken& token);

  std::shared_ptr<core::ApiClient> client_;
};

extern const kit::Provider<std::shared_ptr<MeetingRepository>> meetingRepositoryProvider;

}  // namespace data

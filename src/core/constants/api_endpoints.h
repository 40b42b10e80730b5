// The paths of the meeting service's REST interface, below its address.
//
//   ApiEndpoints::chatPin(meetingId, 42)     "/meetings/m1/chat/42/pin"
//
// Whatever is put into a path is escaped. Paths without identifiers are written where they are
// used; apiCalls lists them all.
#pragma once

#include <concepts>
#include <string_view>

#include <QString>
#include <QStringList>

namespace core {

QString fillPath(const char* pattern, const QStringList& ids);

// A path with places for so many identifiers, in their order.
template <int places>
class PathOf {
 public:
  consteval PathOf(const char* pattern) : pattern_(pattern) {
    int found = 0;
    for (const char c : std::string_view(pattern)) found += c == '{';
    if (found != places) throw "the pattern has another number of places";
  }
  template <typename... Ids>
  requires(sizeof...(Ids) == places) QString operator()(const Ids&... ids) const {
    return fillPath(pattern_, {text(ids)...});
  }
  constexpr operator const char*() const { return pattern_; }

 private:
  static QString text(const QString& id) { return id; }
  static QString text(std::integral auto id) { return QString::number(id); }
  const char* pattern_;
};

struct ApiEndpoints {
  static constexpr PathOf<1> meetingById = "/meetings/{id}";
  static constexpr PathOf<1> publicMeeting = "/meetings/public/{id}";
  static constexpr PathOf<1> meetingJoinability = "/meetings/public/{id}/joinability";
  static constexpr PathOf<1> startMeeting = "/meetings/{id}/start";
  static constexpr PathOf<1> endMeeting = "/meetings/{id}/end";
  static constexpr PathOf<1> regenerateDialInPin = "/meetings/{id}/dial-in-pin/regenerate";
  static constexpr PathOf<1> participants = "/meetings/{id}/participants";
  static constexpr PathOf<2> removeParticipant = "/meetings/{id}/participants/{participantId}";
  static constexpr PathOf<1> sendInvitations = "/meetings/{id}/invitations/send";
  static constexpr PathOf<1> meetingSessions = "/meetings/{id}/sessions";
  static constexpr PathOf<2> meetingSessionChat = "/meetings/{id}/sessions/{sessionId}/chat";
  static constexpr PathOf<2> meetingSessionChatExport =
      "/meetings/{id}/sessions/{sessionId}/chat/export";
  static constexpr PathOf<1> waitingRoomList = "/meetings/{id}/waiting-room";
  static constexpr PathOf<1> waitingRoomRequest = "/meetings/{id}/waiting-room/request";
  static constexpr PathOf<1> waitingRoomLeave = "/meetings/{id}/waiting-room/leave";
  static constexpr PathOf<1> waitingRoomAdmit = "/meetings/{id}/waiting-room/admit";
  static constexpr PathOf<1> waitingRoomDeny = "/meetings/{id}/waiting-room/deny";
  static constexpr PathOf<1> livekitToken = "/meetings/{id}/livekit/token";
  static constexpr PathOf<1> livekitVerifyPasscode = "/meetings/{id}/livekit/verify-passcode";
  static constexpr PathOf<1> livekitJoinReadiness = "/meetings/{id}/livekit/join-readiness";
  static constexpr PathOf<1> liveParticipants = "/meetings/{id}/livekit/participants";
  static constexpr PathOf<1> livekitMuteAll = "/meetings/{id}/livekit/participants/mute-all";
  static constexpr PathOf<2> livekitMuteParticipant =
      "/meetings/{id}/livekit/participants/{identity}/mute";
  static constexpr PathOf<2> livekitRenameParticipant =
      "/meetings/{id}/livekit/participants/{identity}/rename";
  static constexpr PathOf<2> livekitStopParticipantScreenShare =
      "/meetings/{id}/livekit/participants/{identity}/stop-screen-share";
  static constexpr PathOf<2> livekitKickParticipant =
      "/meetings/{id}/livekit/participants/{identity}";
  static constexpr PathOf<1> livekitRecording = "/meetings/{id}/livekit/recording";
  static constexpr PathOf<1> livekitRecordingStart = "/meetings/{id}/livekit/recording/start";
  static constexpr PathOf<1> livekitRecordingStop = "/meetings/{id}/livekit/recording/stop";
  static constexpr PathOf<2> livekitRecordingDownload =
      "/meetings/{id}/livekit/recording/{recordingId}/download";
  static constexpr PathOf<1> localRecording = "/meetings/{id}/local-recording";
  static constexpr PathOf<1> localRecordingStart = "/meetings/{id}/local-recording/start";
  static constexpr PathOf<1> localRecordingStop = "/meetings/{id}/local-recording/stop";
  static constexpr PathOf<1> localRecordingPermit = "/meetings/{id}/local-recording/permissions";
  static constexpr PathOf<1> localRecordingRevoke =
      "/meetings/{id}/local-recording/permissions/revoke";
  static constexpr PathOf<1> coHosts = "/meetings/{id}/co-hosts";
  static constexpr PathOf<1> coHostRevoke = "/meetings/{id}/co-hosts/revoke";
  static constexpr PathOf<1> chatHistory = "/meetings/{id}/chat";
  static constexpr PathOf<1> chatExport = "/meetings/{id}/chat/export";
  static constexpr PathOf<1> chatUnfurl = "/meetings/{id}/chat/unfurl";
  static constexpr PathOf<1> chatPermission = "/meetings/{id}/chat/permission";
  static constexpr PathOf<1> chatAttachments = "/meetings/{id}/chat/attachments";
  static constexpr PathOf<2> chatAttachmentLinks =
      "/meetings/{id}/chat/attachments/{attachmentId}/links";
  static constexpr PathOf<2> chatPin = "/meetings/{id}/chat/{messageId}/pin";
  static constexpr PathOf<2> chatBookmark = "/meetings/{id}/chat/{messageId}/bookmark";
  static constexpr PathOf<1> whiteboards = "/meetings/{id}/whiteboards";
  static constexpr PathOf<2> whiteboardLive = "/meetings/{id}/whiteboards/{boardId}/live";
  static constexpr PathOf<2> whiteboardSnapshot = "/meetings/{id}/whiteboards/{boardId}/snapshot";
  static constexpr PathOf<2> whiteboardDownload =
      "/meetings/{id}/whiteboards/{whiteboardId}/download";
  static constexpr PathOf<1> sharedMediaUpload = "/meetings/{id}/shared-media/upload";
  static constexpr PathOf<1> sharedMediaLink = "/meetings/{id}/shared-media/link";
  static constexpr PathOf<1> contactById = "/users/me/contacts/{contactId}";
  static constexpr PathOf<1> ringById = "/meetings/rings/{ringId}";
  static constexpr PathOf<1> acceptRing = "/meetings/rings/{ringId}/accept";
  static constexpr PathOf<1> declineRing = "/meetings/rings/{ringId}/decline";
  static constexpr PathOf<1> ringInvitees = "/meetings/{id}/ring";
  static constexpr PathOf<1> ringCandidates = "/meetings/{id}/ring/candidates";
  static constexpr PathOf<1> participantReport = "/reports/meetings/{id}/participants";
  static constexpr PathOf<1> participantReportExport = "/reports/meetings/{id}/participants/export";
  static constexpr PathOf<1> billingOrder = "/admin/billing/orders/{order}";
  static constexpr PathOf<1> invitationById = "/admin/users/invitations/{invitationId}";
  static constexpr PathOf<1> reinvite = "/admin/users/invitations/{invitationId}/reinvite";
  static constexpr PathOf<1> adminUser = "/admin/users/{userId}";
  static constexpr PathOf<1> adminUserName = "/admin/users/{userId}/name";
  static constexpr PathOf<1> adminUserActive = "/admin/users/{userId}/active";
  static constexpr PathOf<1> adminUserRole = "/admin/users/{userId}/role";
  static constexpr PathOf<1> adminUserPasswordReset = "/admin/users/{userId}/password-reset";
  static constexpr PathOf<1> ssoClientById = "/platform/sso-clients/{clientId}";
};

}  // namespace core

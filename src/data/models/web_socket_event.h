// What the realtime channel reports about a meeting.
#pragma once

#include <optional>

#include "data/wire_value.h"

namespace data {

enum class WsEventType {
  meetingStarted,
  meetingEnded,
  meetingUpdated,
  meetingExpiring,
  meetingExpiryCancelled,
  participantJoined,
  participantLeft,
  participantUpdated,
  waitingRoomRequested,
  admitToMeeting,
  denyEntry,
  participantWaiting,
  participantRemoved,
  participantMuted,
  participantUnmuted,
  muteAllRequested,
  handRaised,
  handLowered,
  roleChanged,
  localRecordingStarted,
  localRecordingStopped,
  localRecordingPermissionChanged,
  unknown,
};
constexpr std::array<std::string_view, 23> wireNames(WsEventType) {
  return {"MEETING_STARTED",
          "MEETING_ENDED",
          "MEETING_UPDATED",
          "MEETING_EXPIRING",
          "MEETING_EXPIRY_CANCELLED",
          "PARTICIPANT_JOINED",
          "PARTICIPANT_LEFT",
          "PARTICIPANT_UPDATED",
          "WAITING_ROOM_REQUESTED",
          "ADMIT_TO_MEETING",
          "DENY_ENTRY",
          "PARTICIPANT_WAITING",
          "PARTICIPANT_REMOVED",
          "PARTICIPANT_MUTED",
          "PARTICIPANT_UNMUTED",
          "MUTE_ALL_REQUESTED",
          "HAND_RAISED",
          "HAND_LOWERED",
          "ROLE_CHANGED",
          "LOCAL_RECORDING_STARTED",
          "LOCAL_RECORDING_STOPPED",
          "LOCAL_RECORDING_PERMISSION_CHANGED",
          "UNKNOWN"};
}

struct WebSocketEvent {
  WsEventType type = WsEventType::unknown;
  QString eventId;
  kit::Instant timestamp;
  std::optional<kit::Json> data;  // an object; its keys depend on the type

  static WebSocketEvent fromJson(const kit::Json& json);
  kit::Json toJson() const;
  QString toText() const;

  // Payloads are equal whatever the order of their keys.
  friend bool operator==(const WebSocketEvent& a, const WebSocketEvent& b);
};

}  // namespace data

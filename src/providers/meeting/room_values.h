// Small things that the room and the pages around it tell each other. They last for the whole run.
#pragma once

#include <optional>
#include <variant>

#include <QString>

#include "kit/state/container.h"

namespace providers {

// What a guest entered on the way into a meeting.
inline const kit::Cell<std::optional<QString>> guestDisplayNameProvider{"guestDisplayName"};
inline const kit::Cell<std::optional<QString>> guestMeetingTitleProvider{"guestMeetingTitle"};
inline const kit::Cell<std::optional<QString>> guestMeetingPasswordProvider{"guestMeetingPassword"};

// Why the service ended the meeting; none when its host did.
enum class MeetingEndReason { durationExpired, hostAlone, maxRuntime };
inline const kit::Cell<std::optional<MeetingEndReason>> meetingEndReasonProvider{
    "meetingEndReason"};
// From the event's own word ("HOST_ALONE").
std::optional<MeetingEndReason> meetingEndReasonFrom(const QString& word);

// Whether the media room is being recorded in the cloud.
inline const kit::Cell<bool> recordingActiveProvider{"recordingActive", false};

// What a menu asks of the open room screen, which empties the cell before it acts.
struct ChangeProfilePictureIntent {
  friend bool operator==(ChangeProfilePictureIntent, ChangeProfilePictureIntent) = default;
};
struct OpenDirectChatIntent {
  QString participantId;  // the canonical one
  friend bool operator==(const OpenDirectChatIntent&, const OpenDirectChatIntent&) = default;
};
struct OpenAudioSettingsIntent {
  friend bool operator==(OpenAudioSettingsIntent, OpenAudioSettingsIntent) = default;
};
struct OpenScreenShareSettingsIntent {
  friend bool operator==(OpenScreenShareSettingsIntent, OpenScreenShareSettingsIntent) = default;
};
struct OpenVideoEffectsIntent {
  friend bool operator==(OpenVideoEffectsIntent, OpenVideoEffectsIntent) = default;
};
using RoomUiIntent =
    std::variant<ChangeProfilePictureIntent, OpenDirectChatIntent, OpenAudioSettingsIntent,
                 OpenScreenShareSettingsIntent, OpenVideoEffectsIntent>;
inline const kit::Cell<std::optional<RoomUiIntent>> roomUiIntentProvider{"roomUiIntent"};

}  // namespace providers

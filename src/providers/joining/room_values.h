// Small things that the room and the pages around it tell each other. They last for the whole run.
#pragma once

#include <optional>
#include <variant>

#include <QString>

#include "kit/state/container.h"

namespace providers {

// What a guest entered on the way into a meeting.
extern const kit::Cell<std::optional<QString>> guestDisplayNameProvider;
extern const kit::Cell<std::optional<QString>> guestMeetingTitleProvider;
extern const kit::Cell<std::optional<QString>> guestMeetingPasswordProvider;

// Why the service ended the meeting; none when its host did.
enum class MeetingEndReason { durationExpired, hostAlone, maxRuntime };
extern const kit::Cell<std::optional<MeetingEndReason>> meetingEndReasonProvider;
// From the event's own word ("HOST_ALONE").
std::optional<MeetingEndReason> meetingEndReasonFrom(const QString& word);

// Whether the media room is being recorded in the cloud.
extern const kit::Cell<bool> recordingActiveProvider;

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
extern const kit::Cell<std::optional<RoomUiIntent>> roomUiIntentProvider;

}  // namespace providers

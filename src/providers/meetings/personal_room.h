// The meeting that belongs to its user for good: everybody finds him there under one number.
#pragma once

#include "data/models/meeting.h"
#include "data/models/meeting_requests.h"
#include "data/models/meeting_session.h"
#include "kit/state/async_provider.h"

namespace providers {

// Of who is signed in; empty while he has none.
extern const kit::Provider<QString> personalMeetingIdProvider;

using PersonalRoom = std::optional<data::MeetingModel>;
extern const kit::AsyncProvider<PersonalRoom> personalRoomProvider;
// Who is in there now. It is as old as its last load.
extern const kit::AsyncProvider<QList<data::LiveParticipant>> personalRoomRosterProvider;

// What its settings are to be; `settings` says nothing of number and chat.
struct PersonalRoomChange {
  QString meetingId;
  data::MeetingChange settings;
  bool participantsChat = true;
};
inline bool participantsChat(const data::MeetingModel& room) {
  return room.chatPermission != u"NO_ONE";
}

// Takes several calls. When one fails, the earlier ones stand: `held` says what the service
// has, so that trying again goes on from there. Throws what it says; what it has against the number
// comes as a refusal of "meetingId".
kit::Task<> changePersonalRoom(const kit::Container& values,
                               std::shared_ptr<data::MeetingModel> held, PersonalRoomChange change);

}  // namespace providers

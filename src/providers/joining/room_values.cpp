#include "providers/joining/room_values.h"

using namespace Qt::StringLiterals;

namespace providers {

MeetingEndReason meetingEndReasonFrom(const QString& word) {
  if (word == u"DURATION_EXPIRED") return MeetingEndReason::durationExpired;
  if (word == u"HOST_ALONE") return MeetingEndReason::hostAlone;
  if (word == u"MAX_RUNTIME") return MeetingEndReason::maxRuntime;
  return MeetingEndReason::byHost;
}

const kit::Cell<std::optional<MeetingEndReason>> meetingEndReasonProvider{
    "meetingEndReason", std::nullopt, kit::Keep::always};
const kit::Cell<kit::News<>> mutedByHostProvider{"mutedByHost", {}, kit::Keep::always};
const kit::Cell<bool> recordingActiveProvider{"recordingActive", false, kit::Keep::always};

}  // namespace providers

#include "providers/joining/room_values.h"

using namespace Qt::StringLiterals;

namespace providers {

std::optional<MeetingEndReason> meetingEndReasonFrom(const QString& word) {
  if (word == u"DURATION_EXPIRED") return MeetingEndReason::durationExpired;
  if (word == u"HOST_ALONE") return MeetingEndReason::hostAlone;
  if (word == u"MAX_RUNTIME") return MeetingEndReason::maxRuntime;
  return std::nullopt;
}

const kit::Cell<std::optional<MeetingEndReason>> meetingEndReasonProvider{
    "meetingEndReason", std::nullopt, kit::Keep::always};
const kit::Cell<bool> recordingActiveProvider{"recordingActive", false, kit::Keep::always};

}  // namespace providers

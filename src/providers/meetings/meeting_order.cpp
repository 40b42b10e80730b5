#include "providers/meetings/meeting_order.h"

#include <algorithm>
#include <span>
#include <tuple>
#include <vector>

namespace providers {
namespace {

using data::MeetingModel;
using Meetings = QList<MeetingModel>;

constexpr std::ptrdiff_t mostOnHomePage = 5;

bool wasMadeEarlier(const MeetingModel& a, const MeetingModel& b) {
  const auto key = [](const MeetingModel& meeting) {
    return std::tuple(!meeting.createdAt, meeting.createdAt ? meeting.createdAt->micros() : 0,
                      meeting.meetingUuid);
  };
  return key(a) < key(b);
}

std::int64_t startOf(const MeetingModel& meeting) {
  return effectiveStart(meeting).value_or(kit::Instant()).micros();
}

}  // namespace

std::optional<kit::Instant> effectiveStart(const MeetingModel& meeting) {
  if (meeting.sessionStartedAt) return meeting.sessionStartedAt;
  if (meeting.isRecurringRoom && meeting.nextOccurrence) return meeting.nextOccurrence;
  return meeting.hasTimes() ? std::optional(meeting.scheduledStartTime) : std::nullopt;
}

bool startsEarlier(const MeetingModel& a, const MeetingModel& b) {
  return startOf(a) == startOf(b) ? wasMadeEarlier(a, b) : startOf(a) < startOf(b);
}

bool startsLater(const MeetingModel& a, const MeetingModel& b) {
  return startOf(a) == startOf(b) ? wasMadeEarlier(a, b) : startOf(a) > startOf(b);
}

Meetings homeUpcomingMeetings(const Meetings& meetings, kit::Instant now) {
  const auto band = [now](const MeetingModel& meeting) {
    if (startOf(meeting) > now.micros()) return 1;
    return meeting.status == data::MeetingStatus::started ? 0 : 2;
  };
  std::vector<const MeetingModel*> kept;
  for (const auto& meeting : meetings)
    if (!meeting.isPersonal && !meeting.isPastForListing(now)) kept.push_back(&meeting);
  const auto shown = kept.begin() + std::min(std::ssize(kept), mostOnHomePage);
  std::ranges::partial_sort(kept, shown, [&](const auto* a, const auto* b) {
    return band(*a) == band(*b) ? startsEarlier(*a, *b) : band(*a) < band(*b);
  });
  Meetings first;
  for (const auto* meeting : std::span(kept.begin(), shown)) first += *meeting;
  return first;
}

}  // namespace providers

// Finds the meeting that somebody wants to join, by its number or by what a link carries.
#pragma once

#include "data/models/meeting.h"
#include "kit/state/container.h"
#include "kit/task.h"

namespace providers {

enum class LookupFailure { notFound, cancelled, noAnswer };

struct MeetingLookup {
  std::optional<data::MeetingModel> meeting;
  LookupFailure failure = LookupFailure::notFound;  // without a meeting
};

// Never fails.
kit::Task<MeetingLookup> lookUpMeeting(const kit::state::Reader& values, QString id);

}  // namespace providers

// Out of the account, to the page where one signs in.
#pragma once

#include "kit/state/container.h"
#include "kit/task.h"
#include "providers/joining/join_values.h"

namespace providers {

// The account is gone at once; what is stored of it follows. Whoever signs in to it again is led to
// the meeting.
kit::Task<> signOut(const kit::state::Reader& values,
                    const std::optional<PendingJoin>& next = std::nullopt);

// The meeting in which the user is, or on the way to which.
std::optional<PendingJoin> presentMeeting(const kit::state::Reader& values);

}  // namespace providers

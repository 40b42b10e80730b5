// The sessions that the user's meetings have held, the latest first.
#pragma once

#include "data/models/meeting.h"
#include "kit/state/async_provider.h"

namespace providers {

inline constexpr int previousSessionsStep = 50;
// How many are asked for.
extern const kit::Cell<int> previousLimitProvider;
// Loaded anew when the limit changes and whenever the list of meetings has been.
extern const kit::AsyncProvider<QList<data::MeetingModel>> previousSessionsProvider;

}  // namespace providers

#include "providers/joining/join_values.h"

namespace providers {

const kit::Cell<std::optional<QString>> pendingJoinMeetingIdProvider{"pendingJoinMeetingId"};

}  // namespace providers

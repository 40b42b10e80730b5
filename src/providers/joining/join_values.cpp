#include "providers/joining/join_values.h"

namespace providers {

const kit::Family<kit::Cell<JoinValues>, QString> joinValuesProvider{"joinValues", JoinValues()};
const kit::Cell<std::optional<PendingJoin>> pendingJoinProvider{"pendingJoin", std::nullopt,
                                                                kit::Keep::always};

}  // namespace providers

#include "providers/joining/join_values.h"

namespace providers {

const kit::Family<kit::Cell<JoinValues>, QString> joinValuesProvider{"joinValues", JoinValues(),
                                                                     kit::Keep::session};
const kit::Cell<std::optional<PendingJoin>> pendingJoinProvider{"pendingJoin"};

}  // namespace providers

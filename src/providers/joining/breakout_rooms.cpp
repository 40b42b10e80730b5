#include "providers/joining/breakout_rooms.h"

namespace providers {

const kit::Family<kit::Provider<BreakoutState>, QString> breakoutNotifierProvider{
    "breakout", [](kit::Ref, const QString&) { return BreakoutState(); }, kit::Keep::whileUsed};

}  // namespace providers

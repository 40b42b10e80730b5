#include "providers/joining/room_guards.h"

namespace providers {

const kit::NotifierProvider<RoomReentryGuard> roomReentryGuardProvider{"roomReentryGuard"};
const kit::Provider<std::shared_ptr<RoomExitCoordinator>> roomExitCoordinatorProvider{
    "roomExitCoordinator", [](kit::Ref) { return std::make_shared<RoomExitCoordinator>(); }};
const kit::Cell<std::optional<QString>> meetingOriginProvider{"meetingOrigin"};
const kit::Cell<std::optional<QString>> wantedElsewhereProvider{"wantedElsewhere", std::nullopt,
                                                                kit::Keep::always};

}  // namespace providers

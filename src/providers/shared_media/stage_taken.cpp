#include "providers/shared_media/stage_taken.h"

#include "providers/rights/person_facts.h"
#include "providers/room_session/room_notifier.h"
#include "providers/whiteboard/whiteboard_controller.h"

namespace providers {

const kit::Family<kit::Provider<bool>, QString> stageIsTakenProvider{
    "stageIsTaken",
    [](kit::Ref ref, const QString& meetingId) {
      return ref.watch(whiteboardNotifierProvider(meetingId)).isOpen() ||
             std::ranges::any_of(ref.watch(roomNotifierProvider).participants(), sharesScreen);
    },
    kit::Keep::whileUsed};

}  // namespace providers

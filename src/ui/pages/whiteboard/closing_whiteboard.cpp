#include "closing_whiteboard.h"

#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/whiteboard/whiteboard_controller.h"
#include "ui/widgets/modals.h"

namespace ui {

kit::Task<> closeWhiteboard(const kit::Container& values, QString meetingId) {
  const auto texts = l10n::texts();
  const auto board = values.holder(providers::whiteboardNotifierProvider(meetingId));
  const QString asked = board->boardUuid();
  const auto answer = co_await kit::arrival(
      showAppConfirm(texts.room_whiteboardCloseTitle(), texts.room_whiteboardCloseBody(),
                     texts.room_whiteboardClose(), AppModalKind::Destructive));
  if (answer.value_or(std::nullopt) == true && board->boardUuid() == asked) co_await board->close();
}

}  // namespace ui

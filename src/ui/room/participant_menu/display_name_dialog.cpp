#include "ui/room/participant_menu/display_name_dialog.h"

#include "l10n/localization.h"
#include "ui/widgets/modals.h"

using namespace Qt::StringLiterals;

namespace ui {

kit::Task<QString> askDisplayName(QString current) {
  const auto texts = l10n::texts();
  const auto answer =
      co_await kit::arrival(showAppTextInput({.title = texts.room_changeDisplayName(),
                                              .label = texts.room_renameHint(),
                                              .body = texts.room_displayNameHelper(),
                                              .heroIcon = u"assets/icons/modal/warning.svg"_s,
                                              .initialValue = current}));
  co_return answer.value_or(std::nullopt).value_or(QString());
}

}  // namespace ui

#include "ui/model/sent_elsewhere.h"

#include "core/errors/error_texts.h"
#include "ui/widgets/toasts.h"

namespace ui {

void SentElsewhere::add(const std::exception_ptr& error) {
  if (!alive()) return;
  if (error) showAppToast(core::apiErrorText(l10n::texts(), error));
  setState(state() + 1);
}

const kit::NotifierProvider<SentElsewhere> sentElsewhereProvider{"sentElsewhere"};

}  // namespace ui

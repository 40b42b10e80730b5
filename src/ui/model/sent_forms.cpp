#include "ui/model/sent_forms.h"

#include "core/errors/error_texts.h"
#include "ui/widgets/toasts.h"

namespace ui {

void SentForms::add(const std::exception_ptr& untold) {
  if (!alive()) return;
  if (untold) showAppToast(core::apiErrorText(l10n::texts(), untold));
  setState(state() + 1);
}

const kit::NotifierProvider<SentForms> sentFormsProvider{"sentForms"};

}  // namespace ui

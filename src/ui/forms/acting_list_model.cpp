#include "ui/forms/acting_list_model.h"

#include "core/errors/error_texts.h"
#include "kit/tasks.h"
#include "l10n/localization.h"
#include "ui/widgets/modals.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

void ActingListModel::act(Deed deed) {
  kit::spawn(run(std::move(deed)), u"[list] doing something with a row"_s);
}

kit::Task<> ActingListModel::run(Deed deed) {
  const auto open = life();
  if (!deed.title.isEmpty()) {
    const auto answer = co_await kit::arrival(
        showAppConfirm(deed.title, deed.body, deed.confirm, AppModalKind::Destructive));
    if (!open || !answer || !answer->value_or(false)) co_return;
  }
  // Without a question it may be the second half of a double click.
  if (busy() && deed.title.isEmpty()) co_return;
  ++underWay_;
  Q_EMIT changed();
  QString told = deed.done;
  try {
    co_await deeds_.run(deed.call);
  } catch (const std::exception& error) {
    told = core::apiErrorText(l10n::texts(), error);
  }
  if (!told.isEmpty()) showAppToast(told);
  if (!open) co_return;
  --underWay_;
  reload();
  Q_EMIT changed();
}

}  // namespace ui

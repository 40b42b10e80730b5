#include "host_forms.h"

#include "core/errors/error_texts.h"
#include "l10n/localization.h"
#include "providers/hosts/hosts.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

EditHostModel::EditHostModel() : name_(required(&l10n::AppLocalizations::hosts_nameRequired)) {}

void EditHostModel::remember() {
  nameBefore_ = name_.trimmed();
  activeBefore_ = active_.as<bool>();
}

void EditHostModel::save() {
  submit(
      {{&name_, "name"}}, [this] { return saveChanges(); },
      [email = email_] { showAppToast(l10n::texts().hosts_savedFor(email)); });
}

kit::Task<> EditHostModel::saveChanges() {
  const auto admin = container().read(data::adminRepositoryProvider);
  const auto user = userId_;
  const QString name = name_.trimmed();
  const bool active = active_.as<bool>();
  const bool renamed = name != nameBefore_;
  const bool switched = active != activeBefore_;
  if (renamed) co_await admin->setUserName(user, name);
  if (switched) co_await admin->setUserActive(user, active);
}

void EditHostModel::sendReset() {
  if (!std::exchange(resetting_, true)) kit::spawn(reset(), u"[hosts] resetting a password"_s);
}

kit::Task<> EditHostModel::reset() {
  const auto open = life();
  const QString email = email_;
  QString failure;
  try {
    co_await container().read(data::adminRepositoryProvider)->sendPasswordReset(userId_);
  } catch (...) {
    failure = core::apiErrorText(l10n::texts(), std::current_exception());
  }
  showAppToast(failure.isEmpty() ? l10n::texts().hosts_resetSent(email) : failure);
  if (open) resetting_ = false;
}

}  // namespace ui

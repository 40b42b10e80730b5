#include "contacts_model.h"

#include "core/errors/error_texts.h"
#include "l10n/localization.h"
#include "providers/contacts/contacts.h"
#include "ui/widgets/modals.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

using data::ContactModel;

ContactsModel::ContactsModel()
    : contacts_(&ContactModel::id, {{"contactId", &ContactModel::id},
                                    {"name", &ContactModel::label},
                                    {"email", &ContactModel::contactEmail},
                                    {"initials", &ContactModel::initials},
                                    {"pictureUrl", &ContactModel::profilePictureUrl},
                                    {"registered", &ContactModel::registered}}) {}

void ContactsModel::start() {
  showList<ContactModel>(providers::contactsNotifierProvider, contacts_, [this](const auto& one) {
    return finds({one.contactName, one.contactEmail});
  });
}

QString ContactsModel::countText() const {
  const auto all = container().read(providers::contactsNotifierProvider).data();
  return all ? l10n::texts().contactCountLabel(int(all->size())) : QString();
}

void ContactsModel::remove(qint64 contactId) {
  for (const auto& contact : contacts_.rows())
    if (contact.id == contactId)
      return kit::spawn(askAndRemove(contact), u"[contacts] removing one"_s);
}

kit::Task<> ContactsModel::askAndRemove(ContactModel contact) {
  const auto texts = l10n::texts();
  const auto answer = co_await kit::arrival(
      showAppConfirm(texts.contactDeleteTitle(), texts.contactDeleteConfirm(contact.label()),
                     texts.commonDelete(), AppModalKind::Destructive));
  if (!answer || !answer->value_or(false)) co_return;
  QString failure;
  try {
    co_await container().holder(providers::contactsNotifierProvider)->deleteContact(contact.id);
  } catch (...) {
    failure = core::apiErrorText(l10n::texts(), std::current_exception());
  }
  if (!failure.isEmpty()) showAppToast(failure);
}

}  // namespace ui

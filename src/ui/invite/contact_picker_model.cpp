#include "ui/invite/contact_picker_model.h"

#include "data/models/names.h"
#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/contacts/contacts.h"
#include "ui/invite/contact_picker.h"
#include "ui/widgets/modals.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

kit::Task<> rememberContacts(std::shared_ptr<providers::ContactsNotifier> contacts,
                             QStringList addresses) {
  for (const auto& address : addresses) {
    try {
      co_await contacts->addContact(address, address);
    } catch (const std::exception&) {
      kit::logWarning(u"[contacts] not remembered: "_s + kit::currentErrorText());
    }
  }
}

}  // namespace

QString ContactToPick::key() const {
  return contact ? QString::number(contact->id) : who.email.toLower();
}

ContactPickerModel::ContactPickerModel(QObject* parent)
    : PageModel(parent),
      rows_(&ContactToPick::key,
            {{"name", [](const ContactToPick& row) { return row.who.name; }},
             {"note",
              [](const ContactToPick& row) {
                return row.contact ? row.who.addressBelowName() : l10n::texts().contactByEmail();
              }},
             {"initials",
              [](const ContactToPick& row) {
                return row.contact ? row.contact->initials() : data::firstLetter(row.who.email);
              }},
             {"picture",
              [](const ContactToPick& row) {
                return row.contact ? row.contact->profilePictureUrl.value_or(QString()) : QString();
              }},
             {"registered",
              [](const ContactToPick& row) { return row.contact && row.contact->registered; }},
             {"ticked", [](const ContactToPick& row) { return row.ticked; }}}) {}

void ContactPickerModel::start() {
  selected_ = given();
  // They may have changed elsewhere since somebody needed them last.
  container().invalidate(providers::contactsNotifierProvider);
  follow(providers::contactsNotifierProvider, [this](const providers::ContactsState& state) {
    contacts_ = state.data().value_or(QList<data::ContactModel>());
    fill();
  });
}

QList<Invitee> ContactPickerModel::given() const {
  QList<Invitee> people;
  for (const auto& address : addresses_) people += Invitee::typed(address);
  return people;
}

QSet<Invitee> ContactPickerModel::addressBook() const {
  QSet<Invitee> known;
  for (const auto& contact : contacts_) known += Invitee::typed(contact.contactEmail);
  return known;
}

// Typed addresses first, until they have come into the address book.
void ContactPickerModel::fill() {
  const auto known = addressBook();
  const QSet<Invitee> ticked(selected_.cbegin(), selected_.cend());
  QList<ContactToPick> rows;
  for (const auto& one : std::as_const(selected_))
    if (!known.contains(one)) rows += {one, std::nullopt, true};
  for (const auto& contact : std::as_const(contacts_)) {
    if (contact.contactEmail.isEmpty()) continue;  // nothing can be sent to him
    const Invitee who{contact.label(), contact.contactEmail};
    rows += {who, contact, ticked.contains(who)};
  }
  rows_.setRows(rows);
  Q_EMIT changed();
}

void ContactPickerModel::toggle(int row) {
  if (row < 0 || row >= rows_.rows().size()) return;
  const auto who = rows_.rows()[row].who;
  if (selected_.removeAll(who) == 0) selected_ += who;
  fill();
}

bool ContactPickerModel::addAddress(const QString& text) {
  if (text.trimmed().isEmpty()) return false;
  const auto [people, unread] = readInvitees(text);
  if (people.isEmpty() || !unread.isEmpty()) {
    const auto texts = l10n::texts();
    showAppNotice(texts.contactInvalidEmailTitle(), texts.contactInvalidEmailAddress());
    return false;
  }
  auto known = addressBook();
  QStringList unknown;
  for (const auto& who : people) {
    if (!selected_.contains(who)) selected_ += who;
    if (!known.contains(who)) unknown += who.email;
    known += who;
  }
  fill();
  if (!unknown.isEmpty())
    kit::spawn(rememberContacts(container().holder(providers::contactsNotifierProvider), unknown),
               u"[contacts] remembering who was invited"_s);
  return true;
}

QVariant ContactPickerModel::answer() const { return QVariant::fromValue(selected_); }

kit::Task<std::optional<QList<Invitee>>> showContactPickerSheet(QStringList addresses) {
  const QUrl sheet(u"qrc:/qt-project.org/imports/Palvora/Invite/ContactPickerSheet.qml"_s);
  const auto answer =
      co_await kit::arrival(Modals::instance().show(sheet, {{u"addresses"_s, addresses}}));
  if (!answer || !answer->isValid()) co_return std::nullopt;
  co_return answer->value<QList<Invitee>>();
}

}  // namespace ui

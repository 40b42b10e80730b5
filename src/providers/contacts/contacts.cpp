#include "providers/contacts/contacts.h"

#include "data/repositories/contact_repository.h"
#include "kit/tasks.h"
#include "providers/account/auth_notifier.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

constexpr kit::Duration patience = std::chrono::seconds(5);  // somebody has waited long already

}  // namespace

ContactsNotifier::Value ContactsNotifier::build() {
  const QString account = ref().watch(accountIdProvider);
  const bool same = std::exchange(account_, account) == account && loads_ > 0;
  ++loads_;
  if (account.isEmpty()) return Value::ofData({});
  kit::spawn(load(), u"[contacts] loading"_s);
  return same ? state().reloading() : Value();
}

kit::Task<> ContactsNotifier::load() {
  const auto kept = self();
  const int mine = loads_;
  // The first value must be published before it can be replaced.
  co_await kit::nextTurn();
  const auto isLatest = [this, mine] { return alive() && loads_ == mine; };
  if (!isLatest()) co_return;
  const auto repository = ref().read(data::contactRepositoryProvider);
  std::optional<Value> next;
  // What is changed meanwhile may be missing in the answer.
  for (int seen = -1; isLatest() && seen != changes_;) {
    seen = changes_;
    try {
      next = Value::ofData(co_await repository->getContacts());
    } catch (...) {
      next = Value::ofError(std::current_exception(), state());
    }
  }
  if (isLatest()) setState(*next);
}

kit::Task<std::optional<data::ContactModel>> ContactsNotifier::findNew(QString email,
                                                                       QString name) {
  const auto kept = self();
  const auto known = state().data().value_or(QList<data::ContactModel>());
  ++loads_;
  setState(state().reloading());
  try {
    co_await kit::withTimeout(*ref().read(kit::clockProvider), patience, load());
  } catch (const kit::TimedOut&) {
  }
  const auto now = state().data().value_or(QList<data::ContactModel>());
  for (const auto& one : now)
    if (one.contactName == name && !one.contactEmail.compare(email, Qt::CaseInsensitive) &&
        !known.contains(one))
      co_return one;
  co_return std::nullopt;
}

void ContactsNotifier::change(std::int64_t id, const std::optional<data::ContactModel>& contact) {
  ++changes_;
  if (!state().hasData()) return;
  auto contacts = *state().data();
  contacts.removeIf([id](const auto& one) { return one.id == id; });
  if (contact) {
    contacts += *contact;
    std::ranges::stable_sort(contacts, {},
                             [](const auto& one) { return one.contactName.toLower(); });
  }
  auto next = Value::ofData(std::move(contacts));
  setState(state().isLoading() ? next.reloading() : next);
}

kit::Task<data::ContactModel> ContactsNotifier::addContact(
    QString email, QString name, std::optional<std::int64_t> contactUserId) {
  const auto kept = self();
  const QString account = account_;
  const auto repository = ref().read(data::contactRepositoryProvider);
  std::exception_ptr failure;
  data::ContactModel contact;
  try {
    contact = co_await repository->addContact(name, email, contactUserId);
  } catch (...) {
    failure = std::current_exception();
  }
  const bool concerned = alive() && account == account_;
  if (failure) {
    // This try may have arrived without its answer coming back, or an earlier one.
    std::optional<data::ContactModel> found;
    if (concerned) found = co_await findNew(email, name);
    if (!found) std::rethrow_exception(failure);
    co_return *found;
  }
  if (concerned) change(contact.id, contact);
  co_return contact;
}

kit::Task<data::ContactModel> ContactsNotifier::updateContact(std::int64_t id, QString email,
                                                              QString name) {
  const auto kept = self();
  const QString account = account_;
  const auto repository = ref().read(data::contactRepositoryProvider);
  const auto contact = co_await repository->updateContact(id, name, email);
  if (alive() && account == account_) change(id, contact);
  co_return contact;
}

kit::Task<> ContactsNotifier::deleteContact(std::int64_t id) {
  const auto kept = self();
  const QString account = account_;
  const auto repository = ref().read(data::contactRepositoryProvider);
  co_await repository->deleteContact(id);
  if (alive() && account == account_) change(id, std::nullopt);
}

const kit::NotifierProvider<ContactsNotifier> contactsNotifierProvider{"contacts"};

}  // namespace providers

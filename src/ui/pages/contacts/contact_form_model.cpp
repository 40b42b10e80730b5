#include "contact_form_model.h"

#include "core/errors/error_texts.h"
#include "core/utils/email_validation.h"
#include "data/repositories/contact_repository.h"
#include "l10n/localization.h"
#include "providers/contacts/contacts.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using Texts = l10n::AppLocalizations;

constexpr int shortestSearch = 2;

Message emailError(const QString& text) {
  if (text.trimmed().isEmpty()) return &Texts::contactEmailRequired;
  return core::isValidEmail(text.trimmed()) ? nullptr : &Texts::contactEmailInvalid;
}

QString nameOf(const data::UserResponse& user) {
  const QString name = data::UserModel::fromUserResponse(user).fullName().trimmed();
  return name.isEmpty() ? user.email : name;
}

}  // namespace

ContactFormModel::ContactFormModel()
    : name_(required(&Texts::contactNameRequired)),
      email_(emailError),
      found_(&data::UserResponse::id,
             {{"userId", &data::UserResponse::id},
              {"name", nameOf},
              {"email", &data::UserResponse::email},
              {"initials",
               [](const auto& user) { return data::UserModel::fromUserResponse(user).initials(); }},
              {"pictureUrl", &data::UserResponse::profilePictureUrl}}) {}

void ContactFormModel::start() {
  pause_.emplace(container().read(kit::clockProvider), std::chrono::milliseconds(300));
  setContactId(contactId_);
  keepDraft(QString::number(contactId_));
}

void ContactFormModel::setContactId(qint64 id) {
  contactId_ = id;
  if (!pause_) return;
  const auto contacts = container().read(providers::contactsNotifierProvider).data();
  for (const auto& contact : contacts.value_or(QList<data::ContactModel>()))
    if (contact.id == id) {
      name_.setText(contact.contactName);
      email_.setText(contact.contactEmail);
    }
  Q_EMIT changed();
}

void ContactFormModel::save() {
  submit({{&name_, "contactName"}, {&email_, "contactEmail"}}, [this] {
    const auto contacts = container().holder(providers::contactsNotifierProvider);
    return contactId_ == 0 ? contacts->addContact(email_.trimmed(), name_.trimmed())
                           : contacts->updateContact(contactId_, email_.trimmed(), name_.trimmed());
  });
}

void ContactFormModel::add(qint64 userId) {
  for (const auto& user : found_.rows())
    if (user.id == userId)
      return submit({}, [this, user] {
        return container()
            .holder(providers::contactsNotifierProvider)
            ->addContact(user.email, nameOf(user), user.id);
      });
}

void ContactFormModel::clear() {
  reopen();
  contactId_ = 0;
  name_.setText({});
  email_.setText({});
  setSearch({});
  found_.setRows({});
}

// --- People with an account ---

void ContactFormModel::setSearch(const QString& text) {
  if (std::exchange(search_, text) == text) return;
  const QString wanted = text.trimmed();
  searches_.next();
  searched_ = false;
  searchFailure_.clear();
  searching_ = wanted.size() >= shortestSearch;
  // Input methods take a word away before they write it: who was found stays for that moment.
  pause_->call([this, wanted] {
    if (searching_) return kit::spawn(lookFor(wanted), u"[contacts] searching"_s);
    found_.setRows({});
    Q_EMIT changed();
  });
  Q_EMIT changed();
}

kit::Task<> ContactFormModel::lookFor(QString text) {
  const auto open = life();
  const auto current = searches_.current();
  QList<data::UserResponse> users;
  QString failure;
  try {
    users = co_await container().read(data::contactRepositoryProvider)->searchUsers(text);
  } catch (const std::exception& error) {
    failure = core::apiErrorText(l10n::texts(), error);
  }
  if (!open || !current.current()) co_return;
  searching_ = false;
  searched_ = true;
  searchFailure_ = failure;
  found_.setRows(users);
  Q_EMIT changed();
}

QString ContactFormModel::searchNote() const {
  const auto texts = l10n::texts();
  if (searching_ || !found_.rows().isEmpty()) return {};
  if (!searchFailure_.isEmpty()) return texts.contactSearchFailed(searchFailure_);
  if (!searched_) return texts.contactTypeToSearch();
  return texts.contactNoUsersFound();
}

}  // namespace ui

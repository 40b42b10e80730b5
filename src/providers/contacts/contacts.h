// The signed-in user's address book, as every screen shares it: ordered by name, loaded when it is
// first needed.
#pragma once

#include "data/models/contact.h"
#include "kit/state/async_value.h"
#include "kit/state/notifier.h"
#include "kit/task.h"

namespace providers {

using ContactsState = kit::AsyncValue<QList<data::ContactModel>>;

class ContactsNotifier : public kit::Notifier<ContactsState> {
 public:
  // These throw what the service says against it; the list stays as it was.
  kit::Task<data::ContactModel> addContact(
      QString email, QString name, std::optional<std::int64_t> contactUserId = std::nullopt);
  kit::Task<data::ContactModel> updateContact(std::int64_t id, QString email, QString name);
  kit::Task<> deleteContact(std::int64_t id);

 protected:
  Value build() override;

 private:
  kit::Task<> load();
  // Whether somebody who could not be added, as it seemed, is there now.
  kit::Task<std::optional<data::ContactModel>> findNew(QString email, QString name);
  // Puts a contact in place of the one with this id, or takes that one out.
  void change(std::int64_t id, const std::optional<data::ContactModel>& contact);

  QString account_;
  int loads_ = 0;
  int changes_ = 0;
};

extern const kit::NotifierProvider<ContactsNotifier> contactsNotifierProvider;

}  // namespace providers

// The user's address book at the service, and the search for people with an account; what the
// service refuses comes as a Failure with a text to show.
#pragma once

#include "data/models/contact.h"
#include "data/models/user.h"
#include "data/repositories/replies.h"

namespace data {

class ContactRepository {
 public:
  explicit ContactRepository(std::shared_ptr<core::ApiClient> client)
      : client_(std::move(client)) {}

  kit::Task<QList<ContactModel>> getContacts();
  kit::Task<QList<UserResponse>> searchUsers(const QString& text);
  kit::Task<ContactModel> addContact(const QString& name, const QString& email,
                                     std::optional<std::int64_t> userId = std::nullopt);
  kit::Task<ContactModel> updateContact(std::int64_t id, const QString& name, const QString& email);
  kit::Task<> deleteContact(std::int64_t id);

 private:
  std::shared_ptr<core::ApiClient> client_;
};

extern const kit::Provider<std::shared_ptr<ContactRepository>> contactRepositoryProvider;

}  // namespace data

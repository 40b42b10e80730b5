// The user's address book at the service, and the search for people with an account.
#pragma once

#include "data/datasources/replies.h"
#include "data/models/contact.h"
#include "data/models/user.h"

namespace data {

// Lists, adds, changes and deletes contacts and finds users by text, all through one ApiClient
// whose ownership it shares. Each call returns a kit::Task, so its result or failure arrives
// asynchronously. A contact can be added without a userId, and updateContact has no parameter for
// changing it.
class ContactRemoteDatasource {
 public:
  explicit ContactRemoteDatasource(std::shared_ptr<core::ApiClient> client)
      : client_(std::move(client)) {}

  kit::Task<QList<ContactModel>> getContacts();
  kit::Task<QList<UserResponse>> searchUsers(const QString& text);
  kit::Task<ContactModel> addContact(const QString& name, const QString& email,
                                     std::optional<std::int64_t> userId);
  kit::Task<ContactModel> updateContact(std::int64_t id, const QString& name, const QString& email);
  kit::Task<> deleteContact(std::int64_t id);

 private:
  std::shared_ptr<core::ApiClient> client_;
};

extern const kit::Provider<std::shared_ptr<ContactRemoteDatasource>>
    contactRemoteDatasourceProvider;

}  // namespace data

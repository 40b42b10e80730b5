/*
 * Builds the contact requests and passes each pending call on to reading() or finishing(),
 * together with the function that picks the models out of the JSON where there is a result. The
 * methods are no coroutines themselves: they put their arguments into the request and return the
 * task at once.
 */
#include "data/datasources/contact_remote_datasource.h"

using namespace Qt::StringLiterals;

namespace data {
namespace {

using core::ApiEndpoints;
using kit::Json;
using kit::Task;

// Shared by adding and updating, whose answers both hold the contact under "contact".
ContactModel readContact(const Json& reply) {
  return ContactModel::fromJson(memberOf(reply, "contact"));
}

}  // namespace

Task<QList<ContactModel>> ContactRemoteDatasource::getContacts() {
  return reading(client_->get(u"/users/me/contacts"_s),
                 [](const Json& reply) { return lenientList<ContactModel>(reply, "contacts"); });
}

Task<QList<UserResponse>> ContactRemoteDatasource::searchUsers(const QString& text) {
  return reading(client_->get(u"/users/search"_s, {{u"q"_s, text}}),
                 [](const Json& reply) { return lenientList<UserResponse>(reply, "users"); });
}

Task<ContactModel> ContactRemoteDatasource::addContact(const QString& name, const QString& email,
                                                       std::optional<std::int64_t> userId) {
  Json body{{"contactName", name}, {"contactEmail", email}};
  // Without a user the member is left out altogether, not sent as null.
  if (userId) body["contactUserId"] = *userId;
  return reading(client_->post(u"/users/me/contacts"_s, body), readContact);
}

Task<ContactModel> ContactRemoteDatasource::updateContact(std::int64_t id, const QString& name,
                                                          const QString& email) {
  // Both fields are sent each time, so a caller who changes only one passes the other as it was.
  const Json body{{"contactName", name}, {"contactEmail", email}};
  return reading(client_->put(ApiEndpoints::contactById(id), body), readContact);
}

Task<> ContactRemoteDatasource::deleteContact(std::int64_t id) {
  return finishing(client_->remove<QString>(ApiEndpoints::contactById(id)));
}

const kit::Provider<std::shared_ptr<ContactRemoteDatasource>> contactRemoteDatasourceProvider{
    "contactRemoteDatasource", [](kit::Ref ref) {
      return std::make_shared<ContactRemoteDatasource>(ref.read(core::apiClientProvider));
    }};

}  // namespace data

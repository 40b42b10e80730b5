#include "data/repositories/contact_repository.h"

#include "data/failure.h"

using namespace Qt::StringLiterals;

namespace data {
namespace {

using core::ApiEndpoints;
using kit::Json;
using kit::Task;

ContactModel readContact(const Json& reply) {
  return ContactModel::fromJson(memberOf(reply, "contact"));
}

// The service's own message, or else this text.
template <typename T>
Task<T> worded(Task<T> call, const char* otherwise) {
  try {
    co_return co_await call;
  } catch (const core::ApiException& error) {
    const auto message = core::wordsUnder(error.data.value_or(kit::Json()), "message");
    // What was refused stays inside, for the form that shows it at its field.
    std::throw_with_nested(Failure(message.value_or(QString::fromUtf8(otherwise))));
  }
}

}  // namespace

Task<QList<ContactModel>> ContactRepository::getContacts() {
  return worded(
      reading(client_->get(u"/users/me/contacts"_s),
              [](const Json& reply) { return lenientList<ContactModel>(reply, "contacts"); }),
      "Failed to load contacts");
}

Task<QList<UserResponse>> ContactRepository::searchUsers(const QString& text) {
  return worded(
      reading(client_->get(u"/users/search"_s, {{u"q"_s, text}}),
              [](const Json& reply) { return lenientList<UserResponse>(reply, "users"); }),
      "Failed to search users");
}

Task<ContactModel> ContactRepository::addContact(const QString& name, const QString& email,
                                                 std::optional<std::int64_t> userId) {
  Json body{{"contactName", name}, {"contactEmail", email}};
  if (userId) body["contactUserId"] = *userId;
  return worded(reading(client_->post(u"/users/me/contacts"_s, body), readContact),
                "Failed to add contact");
}

Task<ContactModel> ContactRepository::updateContact(std::int64_t id, const QString& name,
                                                    const QString& email) {
  const Json body{{"contactName", name}, {"contactEmail", email}};
  return worded(reading(client_->put(ApiEndpoints::contactById(id), body), readContact),
                "Failed to update contact");
}

Task<> ContactRepository::deleteContact(std::int64_t id) {
  return worded(finishing(client_->remove<QString>(ApiEndpoints::contactById(id))),
                "Failed to delete contact");
}

const kit::Provider<std::shared_ptr<ContactRepository>> contactRepositoryProvider{
    "contactRepository", [](kit::Ref ref) {
      return std::make_shared<ContactRepository>(ref.read(core::apiClientProvider));
    }};

}  // namespace data

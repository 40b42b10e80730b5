#include "data/repositories/contact_repository.h"

#include "data/failure.h"

namespace data {
namespace {

using kit::Task;

// The service's own message, or else this text.
template <typename T>
Task<T> worded(Task<T> call, const char* otherwise) {
  try {
    co_return co_await call;
  } catch (const core::ApiException& error) {
    const auto message = kit::textMember(error.data.value_or(kit::Json()), "message");
    throw Failure(message.value_or(QString::fromUtf8(otherwise)));
  }
}

}  // namespace

Task<QList<ContactModel>> ContactRepository::getContacts() {
  return worded(remote_->getContacts(), "Failed to load contacts");
}
Task<QList<UserResponse>> ContactRepository::searchUsers(const QString& text) {
  return worded(remote_->searchUsers(text), "Failed to search users");
}
Task<ContactModel> ContactRepository::addContact(const QString& name, const QString& email,
                                                 std::optional<std::int64_t> userId) {
  return worded(remote_->addContact(name, email, userId), "Failed to add contact");
}
Task<ContactModel> ContactRepository::updateContact(std::int64_t id, const QString& name,
                                                    const QString& email) {
  return worded(remote_->updateContact(id, name, email), "Failed to update contact");
}
Task<> ContactRepository::deleteContact(std::int64_t id) {
  return worded(remote_->deleteContact(id), "Failed to delete contact");
}

const kit::Provider<std::shared_ptr<ContactRepository>> contactRepositoryProvider{
    "contactRepository", [](kit::Ref ref) {
      return std::make_shared<ContactRepository>(ref.read(contactRemoteDatasourceProvider));
    }};

}  // namespace data

#include "admin_forms.h"

#include "core/errors/api_exception.h"
#include "core/utils/email_validation.h"
#include "data/repositories/admin_repository.h"
#include "kit/text.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using FormTexts = l10n::AppLocalizations;

Message addressFault(const QString& text) {
  if (text.trimmed().isEmpty()) return &FormTexts::adminFieldRequired;
  return core::isValidEmail(text.trimmed()) ? nullptr : &FormTexts::hosts_emailRequired;
}

Message noFault(const QString&) { return nullptr; }

// A message that could not be sent is a failure, however politely the service answers.
kit::Task<QString> sendTestMail(std::shared_ptr<data::AdminRepository> admin, QString to) {
  const auto result = co_await admin->sendTestEmail(to);
  const QString message = kit::plainLine(result.message);
  if (!result.success)
    throw core::ApiException(message.isEmpty() ? l10n::texts().home_actionFailed() : message);
  co_return message;
}

}  // namespace

SsoClientModel::SsoClientModel()
    : clientKey_(required(&FormTexts::adminFieldRequired)),
      name_(required(&FormTexts::adminFieldRequired)),
      allowedIps_(noFault),
      secret_(noFault) {}

void SsoClientModel::save() {
  submit({{&clientKey_, "clientKey"},
          {&name_, "clientName"},
          {&allowedIps_, "allowedIps"},
          {&secret_, "secret"}},
         [this] {
           const auto admin = container().read(data::adminRepositoryProvider);
           const data::SsoClientForm form{.clientKey = clientKey_.trimmed(),
                                          .clientName = name_.trimmed(),
                                          .allowedIps = allowedIps_.trimmed(),
                                          .active = active_.as<bool>(),
                                          .secret = secret_.text()};
           return clientId_ == 0 ? admin->createSsoClient(form)
                                 : admin->updateSsoClient(clientId_, form);
         });
}

TestMailModel::TestMailModel() : address_(addressFault) {}

void TestMailModel::send() {
  reopen();
  submit(
      {{&address_, "to"}},
      [this] {
        return sendTestMail(container().read(data::adminRepositoryProvider), address_.trimmed());
      },
      [](const QString& message) {
        showAppToast(message.isEmpty() ? l10n::texts().commonDone() : message);
      });
}

}  // namespace ui

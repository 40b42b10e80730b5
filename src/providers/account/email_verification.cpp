#include "providers/account/email_verification.h"

using namespace Qt::StringLiterals;

namespace providers {

kit::Task<EmailCodeResult> EmailVerificationApi::verify(QString email, QString code) {
  const kit::Json body{{"email", email}, {"code", code}};
  try {
    co_await client_->post<QString>(u"/auth/verify-email"_s, body);
    co_return EmailCodeResult::verified;
  } catch (const core::ApiException& refusal) {
    const bool aboutTheCode = refusal.statusCode == 400;
    if (aboutTheCode && refusal.code() == u"CODE_EXPIRED"_s) co_return EmailCodeResult::expired;
    if (aboutTheCode && refusal.code() == u"INVALID_CODE"_s) co_return EmailCodeResult::invalid;
    throw;
  }
}

kit::Task<> EmailVerificationApi::resend(QString email) {
  const kit::Json body{{"email", email}};
  co_await client_->post<QString>(u"/auth/resend-verification"_s, body);
}

const kit::Provider<std::shared_ptr<EmailVerificationApi>> emailVerificationApiProvider{
    "emailVerificationApi", [](kit::Ref ref) {
      return std::make_shared<EmailVerificationApi>(ref.read(core::apiClientProvider));
    }};
const kit::Cell<std::optional<QString>> emailAwaitingVerificationProvider{
    "emailAwaitingVerification"};

}  // namespace providers

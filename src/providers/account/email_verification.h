// Proving that an e-mail address is one's own, with the code that the service has sent there.
#pragma once

#include "core/network/api_client.h"

namespace providers {

enum class EmailCodeResult { verified, invalid, expired };

class EmailVerificationApi {
 public:
  explicit EmailVerificationApi(std::shared_ptr<core::ApiClient> client)
      : client_(std::move(client)) {}

  // Any refusal that is not about the code is thrown.
  kit::Task<EmailCodeResult> verify(QString email, QString code);
  kit::Task<> resend(QString email);

 private:
  std::shared_ptr<core::ApiClient> client_;
};

extern const kit::Provider<std::shared_ptr<EmailVerificationApi>> emailVerificationApiProvider;

// The address whose sign-in waits for a code; taken by the page that asks for it.
extern const kit::Cell<std::optional<QString>> emailAwaitingVerificationProvider;

}  // namespace providers

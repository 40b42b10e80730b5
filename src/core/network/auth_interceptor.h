// Sends calls in the signed-in user's name: attaches the access token, renews it when its time is
// over, and tells the program when the service has ended the session.
#pragma once

#include "core/network/http.h"
#include "core/session_flags.h"
#include "kit/clock.h"
#include "kit/tasks.h"
#include "storage/storage_service.h"

namespace core {

class AuthInterceptor final : public HttpSender,
                              public std::enable_shared_from_this<AuthInterceptor> {
 public:
  using Session = kit::Generation::Token;

  AuthInterceptor(kit::Ref ref, std::shared_ptr<HttpSender> next);

  kit::Task<HttpResponse> send(HttpRequest request) override;

  // Gets new tokens, one renewal at a time for all who ask. Throws HttpFailure when there are none.
  kit::Task<> renew();

  Session session() const { return storage_->session(); }

  // Whether calls to this path are made without a token.
  static bool isNoAuthPath(const QString& path);

 private:
  using Token = std::optional<QString>;

  kit::Task<Token> tokenFor(const HttpRequest& request);
  kit::Task<Token> tokenAfterRefusal(QString refused, Session session);
  kit::Task<> tryRenewal(Session session);
  kit::Task<> performRenewal(Session session);
  void endSession(SessionEndedReason reason);

  kit::Ref ref_;
  std::shared_ptr<HttpSender> next_;
  std::shared_ptr<services::StorageService> storage_;
  std::shared_ptr<kit::Clock> clock_;
  kit::SingleFlight<void> renewing_;
  Session renewingFor_;
  QString refusedAnew_;  // the token that was refused right after a renewal
};

}  // namespace core

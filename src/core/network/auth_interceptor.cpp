#include "core/network/auth_interceptor.h"

#include <algorithm>

#include "core/network/access_token.h"
#include "core/utils/server_time.h"
#include "kit/log.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace core {
namespace {

constexpr QStringView noAuthPaths[] = {
    u"/auth/login",           u"/auth/register",           u"/auth/forgot-password",
    u"/auth/reset-password",  u"/auth/verify-email",       u"/auth/resend-verification",
    u"/auth/invitation-info", u"/auth/invitation-decline", u"/auth/accept-invite",
    u"/auth/refresh",         u"/auth/google/desktop",     u"/sso/consume",
    u"/meetings/join/",       u"/meetings/links/",         u"/meetings/public/",
    u"/public/config"};

struct SessionEnd {
  QStringView code;
  SessionEndedReason reason;
};

constexpr SessionEnd sessionEnds[] = {
    {u"SESSION_REVOKED", SessionEndedReason::passwordChanged},
    {u"TOKEN_UNUSABLE", SessionEndedReason::tokenUnusable},
    {u"ACCOUNT_DISABLED", SessionEndedReason::accountDisabled},
};

const SessionEnd* sessionEndOf(const HttpResponse& response) {
  const auto body = response.json();
  const auto code = body ? kit::textMember(*body, "code") : std::nullopt;
  for (const auto& end : sessionEnds)
    if (code && *code == end.code) return &end;
  return nullptr;
}

// A renewal that will not be granted later either. Only the service can say so, and it speaks in
// objects: what stands before it sends pages and plain words, or does not find it.
bool isRefused(const HttpResponse& renewal) {
  const int status = renewal.status;
  if (status == 401 || status == 403) return !renewal.isPage();
  const bool mayWorkLater =
      status == 404 || status == 408 || status == 425 || status == 429 || status >= 500;
  const auto said = renewal.json();
  return !mayWorkLater && !renewal.isDone() && said && said->is_object();
}

QString nameOf(const HttpRequest& request) {
  return QString::fromLatin1(request.method) + u' ' + request.path;
}

void attach(HttpRequest& request, const QString& token) {
  request.setHeader(u"authorization"_s, u"Bearer "_s + token);
}

}  // namespace

AuthInterceptor::AuthInterceptor(kit::Ref ref, std::shared_ptr<HttpSender> next)
    : ref_(std::move(ref)),
      next_(std::move(next)),
      storage_(ref_.read(services::storageServiceProvider)),
      clock_(ref_.read(kit::clockProvider)),
      renewingFor_(storage_->session()) {}

bool AuthInterceptor::isNoAuthPath(const QString& path) {
  return std::any_of(std::begin(noAuthPaths), std::end(noAuthPaths),
                     [&](QStringView part) { return path.contains(part); });
}

kit::Task<HttpResponse> AuthInterceptor::send(HttpRequest request) {
  const auto kept = shared_from_this();
  const auto session = storage_->session();
  Token token;
  if (!isNoAuthPath(request.path)) {
    token = co_await tokenFor(request);
    if (token) attach(request, *token);
  }
  HttpResponse response = co_await next_->send(request);
  hearServerDate(response.header(u"date"), *clock_);
  // What the service says to a session that is over by now concerns nobody.
  if (response.status != 401 || !session.current()) co_return response;
  if (const auto* end = sessionEndOf(response)) {
    endSession(end->reason);
    co_return response;
  }
  if (!token) co_return response;
  token = co_await tokenAfterRefusal(*token, session);
  if (!token) co_return response;
  attach(request, *token);
  response = co_await next_->send(std::move(request));
  if (response.status == 401) refusedAnew_ = *token;
  co_return response;
}

// The token to send with a request. Throws when there is a session but no way to speak for it:
// then the request must not go out as somebody else's.
kit::Task<AuthInterceptor::Token> AuthInterceptor::tokenFor(const HttpRequest& request) {
  try {
    Token token = co_await storage_->getAccessToken();
    if (!token) {
      const Token renewal = co_await storage_->getRefreshToken();
      if (renewal) {
        co_await renew();
        token = co_await storage_->getAccessToken();
      }
    }
    if (!token && ref_.read(sessionRevokedProvider))
      throw HttpFailure(Trouble::signedOut, u"The session has ended"_s);
    if (!token) {
      kit::logWarning(u"Sending "_s + nameOf(request) +
                      u" with NO credentials — no access or refresh token in storage"_s);
      co_return std::nullopt;
    }
    if (isJwtExpired(*token, serverNow(*clock_))) {
      co_await renew();
      token = co_await storage_->getAccessToken();
    }
    co_return token;
  } catch (const HttpFailure&) {
    throw;
  } catch (...) {
    kit::logError(u"Could not attach credentials to "_s + nameOf(request) +
                  u"; failing the request rather than sending it anonymously: "_s +
                  kit::currentErrorText());
  }
  throw HttpFailure(Trouble::unexpected);
}

// A better token than the refused one, when there is or can be one.
kit::Task<AuthInterceptor::Token> AuthInterceptor::tokenAfterRefusal(QString refused,
                                                                     Session session) {
  Token token = co_await storage_->getAccessToken();
  if (!session.current() || !token) co_return std::nullopt;
  // Another call has renewed it while this one was under way.
  if (*token != refused) co_return token;
  // No clock knows better than the service; but what it refuses although it is new is refused for
  // another reason.
  if (*token == refusedAnew_ && !isJwtExpired(*token, serverNow(*clock_), 30s))
    co_return std::nullopt;
  try {
    co_await renew();
  } catch (...) {
    co_return std::nullopt;
  }
  token = co_await storage_->getAccessToken();
  co_return session.current() ? token : std::nullopt;
}

kit::Task<> AuthInterceptor::renew() {
  const auto kept = shared_from_this();
  // Never one session's renewal for another.
  if (!renewingFor_.current()) {
    renewingFor_ = storage_->session();
    renewing_ = {};
  }
  co_await renewing_.run([this] { return tryRenewal(renewingFor_); });
}

kit::Task<> AuthInterceptor::tryRenewal(Session session) {
  try {
    co_await performRenewal(session);
  } catch (...) {
    kit::logWarning(u"The session could not be renewed: "_s + kit::currentErrorText());
    throw;
  }
}

kit::Task<> AuthInterceptor::performRenewal(Session session) {
  const HttpFailure over(Trouble::cancelled, u"The session has ended meanwhile"_s);
  const auto refreshToken = co_await storage_->getRefreshToken();
  if (!session.current()) throw over;
  if (!refreshToken) {
    endSession(SessionEndedReason::tokenUnusable);
    throw HttpFailure(Trouble::cancelled, u"There is no refresh token"_s);
  }
  HttpRequest request{"POST", u"/auth/refresh"_s};
  request.body = kit::Json{{"refreshToken", *refreshToken}};
  const HttpResponse response = co_await next_->send(std::move(request));
  if (!session.current()) throw over;

  if (const auto* end = sessionEndOf(response))
    endSession(end->reason);
  else if (isRefused(response))
    endSession(SessionEndedReason::tokenUnusable);
  const auto body = response.json();
  const auto* data = body ? kit::member(*body, "data") : nullptr;
  const auto access = data ? kit::textMember(*data, "accessToken") : std::nullopt;
  if (response.status != 200 || !access) {
    throw HttpFailure(Trouble::cancelled,
                      u"The service answered "_s + QString::number(response.status));
  }
  // Both at once: the old refresh token may be worthless already.
  const auto renewed = kit::textMember(*data, "refreshToken");
  auto second = renewed ? storage_->saveRefreshToken(*renewed) : kit::Task<>();
  co_await storage_->saveAccessToken(*access);
  if (renewed) co_await second;
  if (!session.current()) throw over;
}

void AuthInterceptor::endSession(SessionEndedReason reason) {
  if (!ref_.alive()) return;
  const auto deletion = ref_.read(accountDeletionProvider);
  if (deletion == AccountDeletion::inFlight) return;
  if (deletion == AccountDeletion::unanswered && reason == SessionEndedReason::accountDisabled)
    reason = SessionEndedReason::accountDeleted;
  // Changing the password revokes this very session, which the program then renews.
  if (reason == SessionEndedReason::passwordChanged && ref_.read(passwordChangeInFlightProvider))
    return;
  storage_->clearTokens().detach();
  ref_.set(sessionEndedReasonProvider, reason);
  ref_.set(sessionRevokedProvider, true);
}

}  // namespace core

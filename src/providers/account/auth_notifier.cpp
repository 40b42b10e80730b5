#include "providers/account/auth_notifier.h"

#include "core/errors/unanswered.h"
#include "core/network/access_token.h"
#include "core/session_flags.h"
#include "core/utils/server_time.h"
#include "kit/log.h"
#include "kit/state/today.h"
#include "providers/account/email_verification.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

using kit::Task;

const QString lastRefreshDate = u"last_token_refresh_date"_s;

// What was sent last without hearing back.
const kit::Provider<core::LastSent<data::RegisterRequest>> registrationProvider{
    "lastRegistration", [](kit::Ref) { return core::LastSent<data::RegisterRequest>(); },
    kit::Keep::session};
// The link's token and the new password.
using PasswordReset = std::pair<QString, QString>;
const kit::Provider<core::LastSent<PasswordReset>> passwordResetProvider{
    "lastPasswordReset", [](kit::Ref) { return core::LastSent<PasswordReset>(); },
    kit::Keep::session};

AuthState stateOf(const data::UserResponse& user) {
  return AuthState::authenticated(data::UserModel::fromUserResponse(user));
}

// The text for the exception being handled; only what was written for the user is shown to him.
QString googleErrorText() {
  QString text;
  try {
    throw;
  } catch (const services::DesktopGoogleAuthException&) {
    text = kit::currentErrorText();
  } catch (const core::ApiException& error) {
    text = error.message();
  } catch (...) {
  }
  return text.trimmed().isEmpty() ? u"Google sign-in failed. Please try again."_s : text;
}

}  // namespace

AuthState AuthNotifier::build() {
  ref().listen(core::sessionRevokedProvider, [this](const bool*, const bool& revoked) {
    if (!revoked) return;
    if (state().user()) kit::happened(ref(), core::signInEndsProvider);
    if (ref().read(core::sessionEndedReasonProvider) == core::SessionEndedReason::passwordChanged)
      replaceRemembered({}, {}).detach();
  });
  ref().listen(kit::ownDayProvider, [this](const auto*, const auto&) {
    if (state().isAuthenticated()) refreshTokenOnceADay().detach();
  });
  restoreSession().detach();
  return AuthState::initial();
}

void AuthNotifier::setState(AuthState next) {
  const QString account = next.user() ? next.user()->id : QString();
  if (state().user() && state().user()->id != account)
    kit::happened(ref(), core::signInEndsProvider);
  if (ref().read(services::storageServiceProvider)->becomeAccount(account)) ref().endSession();
  Notifier::setState(std::move(next));
}

// Every sign-in and sign-out starts here and makes the ones before it old.
AuthNotifier::Attempt AuthNotifier::begin() {
  const auto attempt = session_.next();
  // Whose address waits there may have given up.
  ref().set(emailAwaitingVerificationProvider, std::nullopt);
  setState(AuthState::loading());
  return attempt;
}

bool AuthNotifier::signedIn(const Attempt& attempt, const data::UserResponse& user) {
  if (!isCurrent(attempt)) return false;
  setState(stateOf(user));
  return true;
}

void AuthNotifier::failed(const Attempt& attempt, QString message) {
  if (isCurrent(attempt)) setState(AuthState::failed(std::move(message)));
}

Task<> AuthNotifier::restoreSession() {
  const auto kept = self();
  const auto attempt = session_.current();
  // The state's first value is in place by then.
  co_await kit::nextTurn();
  if (!isCurrent(attempt)) co_return;
  // It may still be the person of the last run.
  Notifier::setState(AuthState::loading());
  std::optional<data::UserResponse> user;
  try {
    const auto repository = this->repository();
    if (co_await repository->isLoggedIn()) user = co_await repository->getCachedUser();
  } catch (...) {
    kit::logWarning(u"[session] the stored session cannot be read: "_s + kit::currentErrorText());
  }
  if (!isCurrent(attempt)) co_return;
  if (!user) co_return setState(AuthState::unauthenticated());
  setState(stateOf(*user));
  refreshTokenOnceADay().detach();
  refreshUserProfile().detach();
}

Task<> AuthNotifier::refreshTokenOnceADay() {
  const auto kept = self();
  const auto session = session_.current();
  const auto storage = ref().read(services::storageServiceProvider);
  const auto repository = this->repository();
  const auto clock = ref().read(kit::clockProvider);
  const QString today = clock->now().toLocal().toIso8601().left(10);
  try {
    if (storage->getString(lastRefreshDate) == today) co_return;
    const auto token = co_await storage->getAccessToken();
    if (!token || core::isJwtExpired(*token, core::serverNow(*clock))) co_return;
    co_await repository->refreshToken();
    storage->setString(lastRefreshDate, today);
    co_return;
  } catch (...) {
    kit::logDebug(u"[session] daily renewal failed: "_s + kit::currentErrorText());
  }
  // A computer that has just woken up has no line yet.
  co_await kit::sleep(*clock, std::chrono::minutes(10));
  if (isCurrent(session)) refreshTokenOnceADay().detach();
}

Task<> AuthNotifier::login(QString username, QString password) {
  const auto kept = self();
  const auto attempt = begin();
  try {
    const auto user = co_await repository()->login(username, password);
    signedIn(attempt, user);
  } catch (const core::ApiException& error) {
    if (!error.isEmailNotVerified()) co_return failed(attempt, error.message());
    if (!isCurrent(attempt)) co_return;
    ref().set(emailAwaitingVerificationProvider, username);
    setState(AuthState::unauthenticated());
  } catch (...) {
    failed(attempt, kit::currentErrorText());
  }
}

Task<> AuthNotifier::loginWithSsoTicket(QString ticket) {
  const auto kept = self();
  const bool wasSignedIn = state().isAuthenticated();
  const auto attempt = session_.next();
  // Whoever was signed in leaves first, also when the start has not found him yet.
  try {
    co_await repository()->logout();
  } catch (...) {
    kit::logWarning(u"[SSO] signing out first failed: "_s + kit::currentErrorText());
  }
  if (!isCurrent(attempt)) co_return;
  if (wasSignedIn) setState(AuthState::unauthenticated());
  setState(AuthState::loading());
  try {
    const auto user = co_await repository()->loginWithSsoTicket(ticket);
    if (!isCurrent(attempt)) co_return;
    kit::logDebug(u"[SSO] loginWithSsoTicket SUCCESS: "_s + user.email);
    signedIn(attempt, user);
  } catch (...) {
    kit::logDebug(u"[SSO] loginWithSsoTicket ERROR: "_s + kit::currentErrorText());
    failed(attempt, kit::currentErrorText());
  }
}

Task<bool> AuthNotifier::loginWithGoogle() {
  const auto kept = self();
  const auto before = session_.current();
  std::optional<services::DesktopAuthCode> code;
  try {
    code = co_await ref().read(services::desktopGoogleAuthProvider)->authorize();
  } catch (...) {
    kit::logWarning(u"[Google] sign-in failed: "_s + kit::currentErrorText());
    failed(before, googleErrorText());
  }
  // The browser may come back long after the user has signed in another way.
  if (!code || !isCurrent(before)) co_return false;
  co_return co_await signInWithGoogleDesktopCode(*code);
}

void AuthNotifier::cancelGoogle() { ref().read(services::desktopGoogleAuthProvider)->cancel(); }

Task<bool> AuthNotifier::signInWithGoogleDesktopCode(services::DesktopAuthCode code) {
  const auto kept = self();
  const auto attempt = begin();
  try {
    const auto user = co_await repository()->loginWithGoogleDesktopCode(
        code.code, code.codeVerifier, code.redirectUri);
    co_return signedIn(attempt, user);
  } catch (...) {
    kit::logWarning(u"[Google] desktop code exchange failed: "_s + kit::currentErrorText());
    failed(attempt, googleErrorText());
  }
  co_return false;
}

Task<> AuthNotifier::logout() {
  const auto kept = self();
  const auto attempt = begin();
  try {
    co_await repository()->logout();
  } catch (...) {
    kit::logError(u"[session] the stored session could not be removed: "_s +
                  kit::currentErrorText());
  }
  if (isCurrent(attempt)) setState(AuthState::unauthenticated());
}

void AuthNotifier::giveUpSigningIn() {
  session_.next();
  cancelGoogle();
  if (state().isLoading()) logout().detach();
}

Task<std::optional<QString>> AuthNotifier::registerUser(QString email, QString password,
                                                        QString confirmPassword, QString firstName,
                                                        QString lastName,
                                                        QString organizationName) {
  const auto kept = self();
  const auto attempt = begin();
  const data::RegisterRequest request{.email = email,
                                      .password = password,
                                      .confirmPassword = confirmPassword,
                                      .firstName = firstName,
                                      .lastName = lastName,
                                      .organizationName = organizationName};
  const auto repository = this->repository();
  const auto tries = ref().read(registrationProvider);
  const auto before = tries.last();
  data::RegisterResponse reply;
  try {
    // Whoever can sign in has the account that he asked for, although no answer told so.
    if (before && before->email == email && before->password == password) {
      try {
        const auto user = co_await repository->login(email, password);
        tries.forget();
        signedIn(attempt, user);
        co_return std::nullopt;
      } catch (const core::ApiException& error) {
        if (!error.statusCode) throw;
        if (error.isEmailNotVerified()) reply.verificationEmailSent = email;
      }
    }
    if (!reply.verificationEmailSent)
      reply = co_await tries.track(request, repository->registerUser(request));
    tries.forget();
    if (!isCurrent(attempt)) co_return std::nullopt;
    if (!reply.verificationEmailSent.value_or(QString()).isEmpty())
      ref().set(emailAwaitingVerificationProvider, reply.verificationEmailSent);
    setState(AuthState::unauthenticated());
    co_return reply.message.value_or(u"Registration successful. Please log in."_s);
  } catch (...) {
    failed(attempt, kit::currentErrorText());
  }
  co_return std::nullopt;
}

Task<AuthNotifier::Failure> AuthNotifier::forgotPassword(QString email) {
  return recover(repository()->forgotPassword(email));
}
Task<AuthNotifier::Failure> AuthNotifier::resetPassword(QString token, QString newPassword) {
  const auto kept = self();
  const auto repository = this->repository();
  const auto tries = ref().read(passwordResetProvider);
  const PasswordReset request{token, newPassword};
  // A link works once: when it has gone since, the password is the new one.
  const bool isDone = tries.last() == request && !co_await repository->isResetTokenValid(token);
  Failure failure;
  if (!isDone)
    failure = co_await recover(tries.track(request, repository->resetPassword(token, newPassword)));
  if (failure) co_return failure;
  tries.forget();
  if (alive()) replaceRemembered({}, {}).detach();
  co_return std::nullopt;
}

Task<AuthNotifier::Failure> AuthNotifier::recover(Task<> request) {
  const auto kept = self();
  const auto attempt = session_.current();
  try {
    co_await request;
    co_return std::nullopt;
  } catch (...) {
    const QString text = kit::currentErrorText();
    if (isCurrent(attempt) && !state().isAuthenticated()) setState(AuthState::failed(text));
    co_return text;
  }
}

void AuthNotifier::clearError() {
  if (state().error()) setState(AuthState::unauthenticated());
}

Task<AuthNotifier::Failure> AuthNotifier::changePassword(std::optional<QString> currentPassword,
                                                         QString newPassword,
                                                         std::optional<QString> username) {
  const auto kept = self();
  const auto session = session_.current();
  Failure failure;
  const data::ChangePasswordRequest request{currentPassword, newPassword, username};
  ref().set(core::passwordChangeInFlightProvider, true);
  bool isUnanswered = false;
  try {
    if (!co_await repository()->changePassword(request)) co_await holds(newPassword, session);
  } catch (const core::ApiException& error) {
    failure = error.message();
    isUnanswered = !error.statusCode;
  } catch (...) {
    failure = kit::currentErrorText();
  }
  if (isUnanswered && alive() && co_await holds(newPassword, session)) failure.reset();
  if (!alive()) co_return failure;
  if (!failure) replaceRemembered(currentPassword, newPassword).detach();
  ref().set(core::passwordChangeInFlightProvider, false);
  auto user = state().user();
  // The account's first password, perhaps together with a name to sign in with.
  if (failure || !session.current() || !user || user->passwordLoginEnabled) co_return failure;
  user->passwordLoginEnabled = true;
  const QString name = username.value_or(QString()).trimmed();
  if (!name.isEmpty()) user->username = name;
  setState(AuthState::authenticated(*user));
  co_return failure;
}

// The answer to a change may be lost after the service has made it, and has ended this session with
// it. Whoever can sign in with the new password has got it.
Task<bool> AuthNotifier::holds(QString newPassword, Attempt session) {
  const auto kept = self();
  const auto clock = ref().read(kit::clockProvider);
  const auto repository = this->repository();
  for (int tries = 0; tries < 3 && isCurrent(session) && state().user(); ++tries) {
    if (tries > 0) co_await kit::sleep(*clock, std::chrono::seconds(2));
    if (!isCurrent(session) || !state().user()) break;
    try {
      co_await repository->login(state().user()->email, newPassword);
      co_return true;
    } catch (const core::ApiException& error) {
      if (error.statusCode) break;
    } catch (...) {
      break;
    }
  }
  co_return false;
}

// Without a new one the remembered password is merely forgotten.
Task<> AuthNotifier::replaceRemembered(std::optional<QString> old, QString next) {
  const auto kept = self();
  const auto storage = ref().read(services::storageServiceProvider);
  try {
    const QString remembered = (co_await storage->getSavedLoginPassword()).value_or(QString());
    if (!remembered.isEmpty() && remembered != next)
      co_await storage->saveLoginPassword(remembered == old ? next : QString());
  } catch (...) {
    kit::logWarning(u"[session] remembered password: "_s + kit::currentErrorText());
  }
}

// Nobody signs in with this account any more.
void AuthNotifier::forgetRemembered() {
  const auto user = state().user();
  const auto storage = ref().read(services::storageServiceProvider);
  const QString name = storage->getSavedLoginUsername().value_or(QString());
  const auto isHis = [&](const QString& one) {
    return !name.isEmpty() && name.compare(one, Qt::CaseInsensitive) == 0;
  };
  if (!user || !(isHis(user->email) || isHis(user->username))) return;
  storage->saveLoginUsername({});
  kit::spawn(storage->saveLoginPassword({}), u"[session] forgetting the sign-in"_s);
}

Task<AuthNotifier::Failure> AuthNotifier::updateUserProfile(QString firstName, QString lastName) {
  return takeProfile(repository()->updateUserProfile(firstName, lastName));
}
Task<AuthNotifier::Failure> AuthNotifier::uploadAvatar(QByteArray picture, QString mimeType,
                                                       QString fileName) {
  return takeProfile(repository()->uploadAvatar(picture, mimeType, fileName));
}
Task<AuthNotifier::Failure> AuthNotifier::refreshUserProfile() {
  return takeProfile(repository()->getUserProfile());
}

Task<AuthNotifier::Failure> AuthNotifier::takeProfile(Task<data::UserResponse> request) {
  const auto kept = self();
  const auto session = session_.current();
  try {
    const auto user = co_await request;
    if (isCurrent(session) && state().isAuthenticated()) setState(stateOf(user));
  } catch (...) {
    const QString text = kit::currentErrorText();
    kit::logDebug(u"[profile] not updated: "_s + text);
    co_return text;
  }
  co_return std::nullopt;
}

Task<AuthNotifier::Failure> AuthNotifier::deleteAccount() {
  const auto kept = self();
  using core::AccountDeletion;
  const auto session = session_.current();
  auto outcome = AccountDeletion::none;
  Failure failure;
  if (ref().read(core::accountDeletionProvider) == AccountDeletion::none)
    ref().set(core::accountDeletionProvider, AccountDeletion::inFlight);
  try {
    co_await repository()->deleteAccount();
  } catch (...) {
    failure = kit::currentErrorText();
    if (!core::isRefusal(std::current_exception())) outcome = AccountDeletion::unanswered;
  }
  if (!isCurrent(session)) co_return failure;
  if (failure) {
    ref().set(core::accountDeletionProvider, outcome);
  } else {
    forgetRemembered();
    co_await logout();
  }
  co_return failure;
}

const kit::NotifierProvider<AuthNotifier> authNotifierProvider{"authNotifier", kit::Keep::always};

const kit::Provider<QString> accountIdProvider{
    "accountId", [](kit::Ref ref) {
      const auto account = ref.watch(authNotifierProvider);
      return account.user() ? account.user()->id : QString();
    }};

}  // namespace providers

// The signed-in account and everything that can be done with it. No operation throws: a failure
// becomes the state's error or the operation's result.
//
// The newest sign-in or sign-out wins. What an older one, or a call made in an older session, still
// brings changes nothing.
#pragma once

#include "data/repositories/auth_repository.h"
#include "kit/state/notifier.h"
#include "providers/account/auth_state.h"
#include "services/google_sign_in/google_sign_in_service.h"

namespace providers {

class AuthNotifier : public kit::Notifier<AuthState> {
 public:
  // None when it went well, else the text to show.
  using Failure = std::optional<QString>;

  // An address that is not verified yet is left in emailAwaitingVerificationProvider.
  kit::Task<> login(QString username, QString password);
  kit::Task<> loginWithSsoTicket(QString ticket);
  // False also when the user changed his mind in the browser; then there is no error.
  kit::Task<bool> loginWithGoogle();
  void cancelGoogle();
  kit::Task<bool> signInWithGoogleDesktopCode(services::DesktopAuthCode code);
  kit::Task<> logout();
  // Whoever takes part as a guest stays one, also when the browser or the service answers later.
  void giveUpSigningIn();

  // What to tell the user, none when it failed.
  kit::Task<std::optional<QString>> registerUser(QString email, QString password,
                                                 QString confirmPassword, QString firstName,
                                                 QString lastName, QString organizationName);
  // Also for somebody who is signed in, and stays so when they fail.
  kit::Task<Failure> forgotPassword(QString email);
  kit::Task<Failure> resetPassword(QString token, QString newPassword);
  void clearError();

  // For the signed-in user, who stays signed in when these fail.
  kit::Task<Failure> changePassword(std::optional<QString> currentPassword, QString newPassword,
                                    std::optional<QString> username = std::nullopt);
  kit::Task<Failure> updateUserProfile(QString firstName, QString lastName);
  kit::Task<Failure> uploadAvatar(QByteArray picture, QString mimeType, QString fileName);
  kit::Task<Failure> refreshUserProfile();
  kit::Task<Failure> deleteAccount();

  // Is current for as long as the present user stays signed in.
  kit::Generation::Token session() const { return session_.current(); }

 protected:
  AuthState build() override;
  // Whichever way somebody comes or goes, it is here: what is kept for a session ends, and the
  // settings become those of the next person.
  void setState(AuthState next);

 private:
  using Attempt = kit::Generation::Token;

  std::shared_ptr<data::AuthRepository> repository() const {
    return ref().read(data::authRepositoryProvider);
  }
  Attempt begin();
  bool isCurrent(const Attempt& attempt) const { return alive() && attempt.current(); }
  bool signedIn(const Attempt& attempt, const data::UserResponse& user);
  void failed(const Attempt& attempt, QString message);

  kit::Task<> restoreSession();
  kit::Task<> refreshTokenOnceADay();
  kit::Task<bool> holds(QString newPassword, Attempt session);
  kit::Task<> replaceRemembered(std::optional<QString> old, QString next);
  void forgetRemembered();
  kit::Task<Failure> takeProfile(kit::Task<data::UserResponse> request);
  kit::Task<Failure> recover(kit::Task<> request);

  kit::Generation session_;
};

extern const kit::NotifierProvider<AuthNotifier> authNotifierProvider;
// Who is signed in; empty for nobody. What belongs to an account watches it.
extern const kit::Provider<QString> accountIdProvider;

}  // namespace providers

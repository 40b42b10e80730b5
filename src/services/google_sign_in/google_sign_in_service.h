// Signing in with Google through the user's own browser. The browser comes back to a small server
// on this machine with a code, which our service exchanges; no Google token ever gets here.
#pragma once

#include <functional>

#include <QUrl>

#include "kit/state/basics.h"
#include "kit/tasks.h"
#include "kit/uri.h"

namespace services {

struct GoogleSignInSettings {
  QString endpoint;  // the page where the user chooses an account
  QString clientId;
  // False when no browser could be opened.
  std::function<bool(const QUrl&)> openBrowser;

  // The environment's GOOGLE_AUTH_ENDPOINT and GOOGLE_CLIENT_ID, else the build's.
  static GoogleSignInSettings current();
};

struct DesktopAuthCode {
  QString code;
  QString codeVerifier;
  QString redirectUri;
};

// Its text is meant for the user.
class DesktopGoogleAuthException : public std::runtime_error {
 public:
  explicit DesktopGoogleAuthException(const QString& message)
      : std::runtime_error(message.toStdString()) {}
};

class DesktopGoogleAuth {
 public:
  DesktopGoogleAuth(GoogleSignInSettings settings, std::shared_ptr<kit::Clock> clock,
                    std::shared_ptr<kit::Random> random)
      : settings_(std::move(settings)), clock_(std::move(clock)), random_(std::move(random)) {}

  // None when the user declined, or gave it up here.
  kit::Task<std::optional<DesktopAuthCode>> authorize();
  // Stops waiting for the browser, which does not tell when it is closed.
  void cancel();

 private:
  std::optional<kit::Completer<kit::Uri>> returning_;
  GoogleSignInSettings settings_;
  std::shared_ptr<kit::Clock> clock_;
  std::shared_ptr<kit::Random> random_;
};

extern const kit::Provider<std::shared_ptr<DesktopGoogleAuth>> desktopGoogleAuthProvider;

}  // namespace services

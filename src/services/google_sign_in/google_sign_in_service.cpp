#include "services/google_sign_in/google_sign_in_service.h"

#include <QCryptographicHash>

#include "kit/uri.h"
#include "platform/file_hand_over.h"
#include "services/google_sign_in/loopback_server.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace services {
namespace {

using Exception = DesktopGoogleAuthException;

struct Cancelled {};

constexpr char tokenCharacters[] =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~";
constexpr int tokenCharacterCount = sizeof(tokenCharacters) - 1;

QString randomToken(kit::Random& random, qsizetype length) {
  // Bytes above the last whole round would favour the first characters.
  constexpr int fair = 256 / tokenCharacterCount * tokenCharacterCount;
  QString token;
  while (token.size() < length)
    for (const char byte : random.bytes(length - token.size()))
      if (const auto value = static_cast<unsigned char>(byte); value < fair)
        token += QLatin1Char(tokenCharacters[value % tokenCharacterCount]);
  return token;
}

QString challengeFor(const QString& verifier) {
  const auto digest = QCryptographicHash::hash(verifier.toLatin1(), QCryptographicHash::Sha256);
  return QString::fromLatin1(
      digest.toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals));
}

QString replyPage(bool succeeded) {
  const QString heading = succeeded ? u"Signed in"_s : u"Sign-in failed"_s;
  const QString text = succeeded ? u"You can close this tab and return to Palvora."_s
                                 : u"Please return to Palvora and try again."_s;
  return u"<!doctype html><html><head><meta charset=\"utf-8\"><title>Palvora</title></head>"
         "<body style=\"font-family: system-ui; text-align: center; margin-top: 80px\"><h2>"_s +
         heading + u"</h2><p>"_s + text + u"</p></body></html>"_s;
}

// The address without its own query, if it has one.
QUrl consentAddress(const QString& endpoint, const kit::QueryItems& query) {
  return QUrl(endpoint.section(u'?', 0, 0) + u'?' + kit::encodeQuery(query));
}

QString setting(const char* name, const char* builtIn) {
  const auto given = qEnvironmentVariable(name);
  return given.isEmpty() ? QString::fromUtf8(builtIn) : given;
}

}  // namespace

GoogleSignInSettings GoogleSignInSettings::current() {
  return {setting("GOOGLE_AUTH_ENDPOINT", GOOGLE_AUTH_ENDPOINT),
          setting("GOOGLE_CLIENT_ID", GOOGLE_CLIENT_ID), [](const QUrl& address) {
            return platform::openWebAddress(address.toString(QUrl::FullyEncoded));
          }};
}

void DesktopGoogleAuth::cancel() {
  if (const auto waiting = std::exchange(returning_, std::nullopt)) waiting->fail(Cancelled());
}

kit::Task<std::optional<DesktopAuthCode>> DesktopGoogleAuth::authorize() {
  cancel();
  const auto settings = settings_;
  const auto clock = clock_;
  const QString verifier = randomToken(*random_, 64);
  const QString state = randomToken(*random_, 24);
  LoopbackServer server(
      [state](const kit::Uri& asked) { return asked.queryValue(u"state") == state; },
      replyPage(false));
  const QString redirectUri = server.address();
  const kit::QueryItems query{{u"client_id"_s, settings.clientId},
                              {u"redirect_uri"_s, redirectUri},
                              {u"response_type"_s, u"code"_s},
                              {u"scope"_s, u"openid email profile"_s},
                              {u"code_challenge"_s, challengeFor(verifier)},
                              {u"code_challenge_method"_s, u"S256"_s},
                              {u"state"_s, state},
                              {u"prompt"_s, u"select_account"_s}};
  if (!settings.openBrowser(consentAddress(settings.endpoint, query)))
    throw Exception(u"Could not open a browser for Google sign-in."_s);

  const auto request = server.request();
  returning_ = request;
  const auto timer = clock->after(180s, [request] {
    request.fail(Exception(u"Google sign-in timed out. Please try again."_s));
  });
  kit::Uri returned;
  try {
    returned = co_await request;
  } catch (const Cancelled&) {
    co_return std::nullopt;
  }

  const auto code = returned.queryValue(u"code").value_or(QString());
  const auto error = returned.queryValue(u"error");
  const bool succeeded = !error && !code.isEmpty();
  co_await server.answer(succeeded ? 200 : 400, replyPage(succeeded));

  if (error == u"access_denied"_s) co_return std::nullopt;
  if (error) throw Exception(u"Google refused the sign-in: "_s + *error);
  if (code.isEmpty()) co_return std::nullopt;
  co_return DesktopAuthCode{code, verifier, redirectUri};
}

const kit::Provider<std::shared_ptr<DesktopGoogleAuth>> desktopGoogleAuthProvider{
    "desktopGoogleAuth", [](kit::Ref ref) {
      return std::make_shared<DesktopGoogleAuth>(GoogleSignInSettings::current(),
                                                 ref.read(kit::clockProvider),
                                                 ref.read(kit::randomProvider));
    }};

}  // namespace services

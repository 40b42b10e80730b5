#include "email_verification_model.h"

#include <QRegularExpression>

#include "core/errors/api_exception.h"
#include "kit/state/basics.h"
#include "kit/tasks.h"
#include "kit/text.h"
#include "providers/account/email_verification.h"
#include "ui/widgets/modals.h"

using namespace Qt::StringLiterals;

namespace ui {

using providers::EmailCodeResult;
using Texts = l10n::AppLocalizations;

namespace {

constexpr int cooldownSeconds = 60;
constexpr int codeLength = 6;

QString digitsOnly(const QString& text) {
  static const QRegularExpression others(u"[^0-9]"_s);
  return kit::usualDigits(text).remove(others).left(codeLength);
}

}  // namespace

kit::Task<bool> showEmailVerificationDialog(QString email) {
  const kit::Completer<bool> closed;
  Modals::instance()
      .show(QUrl(u"qrc:/qt-project.org/imports/Palvora/Pages/Auth/EmailVerificationDialog.qml"_s),
            {{u"email"_s, email}}, false)
      .then([closed](const QVariant& verified) { closed.complete(verified.toBool()); });
  co_return co_await closed;
}

std::optional<QString> takeEmailAwaitingVerification(kit::Container& container) {
  const auto email = container.read(providers::emailAwaitingVerificationProvider);
  container.set(providers::emailAwaitingVerificationProvider, std::nullopt);
  return email;
}

EmailVerificationModel::EmailVerificationModel() : code_(nullptr, digitsOnly) {
  connect(&code_, &FormField::textChanged, this, [this] { say(nullptr); });
}

void EmailVerificationModel::start() { startCooldown(); }

QString EmailVerificationModel::waiting() const {
  if (secondsLeft_ <= 0) return {};
  return u"%1:%2"_s.arg(secondsLeft_ / 60).arg(secondsLeft_ % 60, 2, 10, QChar(u'0'));
}

void EmailVerificationModel::startCooldown() {
  secondsLeft_ = cooldownSeconds;
  cooldown_ = container().read(kit::clockProvider)->every(std::chrono::seconds(1), [this] {
    if (--secondsLeft_ <= 0) cooldown_.cancel();
    Q_EMIT changed();
  });
  Q_EMIT changed();
}

void EmailVerificationModel::say(Message error, Message info) {
  error_ = error;
  info_ = info;
  Q_EMIT changed();
}

void EmailVerificationModel::setBusy(bool busy) {
  busy_ = busy;
  Q_EMIT changed();
}

void EmailVerificationModel::submit() {
  if (!busy_ && !code_.text().isEmpty()) kit::spawn(verify(), u"[session] verifying a code"_s);
}

kit::Task<> EmailVerificationModel::verify() {
  const auto open = life();
  const auto api = container().read(providers::emailVerificationApiProvider);
  say(nullptr);
  setBusy(true);
  std::exception_ptr failure;
  std::optional<EmailCodeResult> result;
  const QString code = code_.text();
  const bool isAgain = sent_.last() == code;
  try {
    result = co_await sent_.track(code, api->verify(email_, code));
    sent_.forget();
  } catch (const core::ApiException&) {
  } catch (...) {
    failure = std::current_exception();
  }
  if (!open) co_return;
  setBusy(false);
  if (failure) std::rethrow_exception(failure);
  // A code works once, and this one may have done so before, when no answer came.
  if (isAgain && result == EmailCodeResult::invalid) co_return Q_EMIT leftToSignIn();
  if (!result)
    say(&Texts::authOtpVerifyFailed);
  else if (*result == EmailCodeResult::invalid)
    say(&Texts::authOtpInvalid);
  else if (*result == EmailCodeResult::expired)
    say(&Texts::authOtpExpired);
  else
    verified_ = true;
  Q_EMIT changed();
}

void EmailVerificationModel::resend() {
  if (!busy_ && secondsLeft_ <= 0) kit::spawn(requestCode(), u"[session] asking for a code"_s);
}

kit::Task<> EmailVerificationModel::requestCode() {
  const auto open = life();
  const auto api = container().read(providers::emailVerificationApiProvider);
  say(nullptr);
  setBusy(true);
  std::exception_ptr failure;
  std::optional<core::ApiException> refusal;
  try {
    co_await api->resend(email_);
  } catch (const core::ApiException& error) {
    refusal = error;
  } catch (...) {
    failure = std::current_exception();
  }
  if (!open) co_return;
  setBusy(false);
  if (failure) std::rethrow_exception(failure);
  // The link that asked for the code has gone, and the keyboard with it.
  Q_EMIT code_.focusWanted();
  const bool tooMany = refusal && refusal->statusCode == 429;
  if (!refusal || tooMany) startCooldown();
  if (refusal) {
    say(tooMany ? &Texts::authOtpTooManyRequests : &Texts::authOtpResendFailed);
    co_return;
  }
  code_.setText({});
  say(nullptr, &Texts::authOtpResent);
}

}  // namespace ui

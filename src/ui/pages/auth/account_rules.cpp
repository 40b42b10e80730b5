#include "account_rules.h"

#include "core/utils/email_validation.h"

namespace ui::rules {

using Texts = l10n::AppLocalizations;

std::pair<QString, QString> splitName(const QString& fullName) {
  const QString name = fullName.trimmed();
  const auto cut = name.lastIndexOf(u' ');
  if (cut < 0) return {name, QString()};
  return {name.left(cut).trimmed(), name.mid(cut + 1).trimmed()};
}

Message fullName(const QString& text) {
  const auto [first, last] = splitName(text);
  if (first.isEmpty()) return &Texts::authNameRequired;
  if (first.size() > 100 || last.size() > 100) return &Texts::authNameTooLong;
  return nullptr;
}

Message organization(const QString& text) {
  return text.trimmed().size() > 255 ? &Texts::authOrganizationNameTooLong : nullptr;
}

Message knownEmail(const QString& text) {
  if (text.trimmed().isEmpty()) return &Texts::authEmailRequired;
  return core::isValidEmail(text) ? nullptr : &Texts::contactEmailInvalid;
}

Message newEmail(const QString& text) {
  if (const auto wrong = knownEmail(text)) return wrong;
  return text.trimmed().size() > 100 ? &Texts::authEmailTooLong : nullptr;
}

Message newUserName(const QString& text) {
  const auto length = text.trimmed().size();
  if (length == 0) return &Texts::authUsernameRequired;
  return length < 3 ? &Texts::authUsernameTooShort : nullptr;
}

Message newPassword(const QString& text) {
  if (text.isEmpty()) return &Texts::authPasswordRequiredCreate;
  return text.size() < 8 ? &Texts::authPasswordTooShort : nullptr;
}

FormField::Rule repeats(const FormField& password) {
  return [&password](const QString& text) -> Message {
    if (text.isEmpty()) return &Texts::authConfirmPasswordRequired;
    return text == password.text() ? nullptr : &Texts::authPasswordsDoNotMatch;
  };
}

kit::Task<> accepted(kit::Task<std::optional<QString>> change) {
  const auto refusal = co_await change;
  if (refusal) throw std::runtime_error(refusal->toStdString());
}

}  // namespace ui::rules

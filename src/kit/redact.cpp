/*
 * Hides secrets by name, in JSON fields and in running text, and by form, wherever a token stands.
 * The text version of redactSecrets ends with redactTokens, so tokens that no name announces are
 * covered as well.
 */
#include "kit/redact.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace kit {

// Matches parts of names, so "tokenCount" counts as secret too.
bool isSecretField(QStringView name) {
  for (const auto part : {u"password", u"token", u"secret"})
    if (name.contains(QStringView(part), Qt::CaseInsensitive)) return true;
  return false;
}

QString redactSecrets(const QString& text) {
  static const QRegularExpression named(
      uR"(\b(api[\s_-]?key|access[\s_-]?token|\w*token|\w*secret|\w*password|bearer)\b\s*[:=]?\s*[^\s,;]+)"_s,
      QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption);
  // The name stays readable and its value ends at white space, a comma or a semicolon: "Bearer
  // abc, next" becomes "Bearer: ***, next".
  return redactTokens(QString(text).replace(named, u"\\1: ***"_s));
}

QString redactTokens(const QString& text) {
  // Both forms are rare, and this runs on every log line.
  if (!text.contains(u"eyJ") && !text.contains(u"bearer ", Qt::CaseInsensitive)) return text;
  // The look-behind keeps the word "bearer" and replaces only what follows it.
  static const QRegularExpression tokens(uR"(\beyJ[\w-]+\.[\w-]*\.?[\w-]*|(?<=bearer )[^\s,;"]+)"_s,
                                         QRegularExpression::CaseInsensitiveOption);
  return QString(text).replace(tokens, u"***"_s);
}

Json redactSecrets(const Json& value) {
  if (value.is_array()) {
    Json copy = Json::array();
    for (const auto& item : value) copy.push_back(redactSecrets(item));
    return copy;
  }
  if (!value.is_object()) return value;
  Json copy = Json::object();
  // A secret field is replaced whole, even if it holds an object or array; other fields are
  // searched further down.
  for (const auto& [key, item] : value.items())
    copy[key] =
        isSecretField(QString::fromStdString(key)) ? Json("<redacted>") : redactSecrets(item);
  return copy;
}

}  // namespace kit

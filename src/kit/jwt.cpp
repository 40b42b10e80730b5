/*
 * Splits the token at its dots, demands exactly three parts and reads the decoded middle one as
 * JSON.
 */
#include "kit/jwt.h"

#include <QStringList>

namespace kit {

std::optional<Json> jwtClaims(const QString& token) {
  const QStringList parts = token.split(u'.');
  if (parts.size() != 3) return std::nullopt;
  // Without the abort flag, characters outside the alphabet would be skipped silently.
  const auto payload = QByteArray::fromBase64Encoding(
      parts[1].toUtf8(), QByteArray::Base64UrlEncoding | QByteArray::AbortOnBase64DecodingErrors);
  return payload ? parseJson(*payload) : std::nullopt;
}

}  // namespace kit

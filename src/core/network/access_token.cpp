#include "core/network/access_token.h"

#include <QStringList>

namespace core {

std::optional<kit::Json> jwtClaims(const QString& token) {
  const QStringList parts = token.split(u'.');
  if (parts.size() != 3) return std::nullopt;
  const auto payload = QByteArray::fromBase64Encoding(
      parts[1].toUtf8(), QByteArray::Base64UrlEncoding | QByteArray::AbortOnBase64DecodingErrors);
  return payload ? kit::parseJson(*payload) : std::nullopt;
}

bool isJwtExpired(const QString& token, kit::Instant now, kit::Duration leeway) {
  const auto claims = jwtClaims(token);
  const auto expiry = claims ? kit::integerMember(*claims, "exp") : std::nullopt;
  if (!expiry) return true;
  return (now + leeway).micros() / 1'000'000 >= *expiry;
}

}  // namespace core

#include "core/network/access_token.h"

#include <QStringList>

#include "kit/json.h"

namespace core {

bool isJwtExpired(const QString& token, kit::Instant now, kit::Duration leeway) {
  const QStringList parts = token.split(u'.');
  if (parts.size() != 3) return true;
  const auto payload = QByteArray::fromBase64Encoding(
      parts[1].toUtf8(), QByteArray::Base64UrlEncoding | QByteArray::AbortOnBase64DecodingErrors);
  if (!payload) return true;
  const auto claims = kit::parseJson(*payload);
  const auto expiry = claims ? kit::integerMember(*claims, "exp") : std::nullopt;
  if (!expiry) return true;
  return (now + leeway).micros() / 1'000'000 >= *expiry;
}

}  // namespace core

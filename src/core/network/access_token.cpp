#include "core/network/access_token.h"

#include "kit/jwt.h"

namespace core {

bool isJwtExpired(const QString& token, kit::Instant now, kit::Duration leeway) {
  const auto claims = kit::jwtClaims(token);
  const auto expiry = claims ? kit::integerMember(*claims, "exp") : std::nullopt;
  if (!expiry) return true;
  return (now + leeway).micros() / 1'000'000 >= *expiry;
}

}  // namespace core

// What a signed token says of itself. Its signature is not looked at.
#pragma once

#include "kit/json.h"

namespace kit {

// None for a text that is no such token.
std::optional<Json> jwtClaims(const QString& token);

}  // namespace kit

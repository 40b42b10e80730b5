// The little that a client may know of an access token.
#pragma once

#include <QString>

#include "kit/instant.h"

namespace core {

// Whether the token's own time is over at `now`, or will be within the leeway. A text that is no
// such token counts as expired. Its signature is the service's business.
bool isJwtExpired(const QString& token, kit::Instant now, kit::Duration leeway = {});

}  // namespace core

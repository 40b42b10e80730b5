// How the service client tells the rest of the program that the session has ended.
#pragma once

#include "kit/state/container.h"

namespace core {

enum class SessionEndedReason { passwordChanged, tokenUnusable, accountDisabled };

// The tokens can no longer be renewed: the account signs out.
inline const kit::Cell<bool> sessionExpiredProvider{"sessionExpired", false};

// The service has ended the session. Whoever raises it writes the reason first.
inline const kit::Cell<bool> sessionRevokedProvider{"sessionRevoked", false};
inline const kit::Cell<SessionEndedReason> sessionEndedReasonProvider{
    "sessionEndedReason", SessionEndedReason::passwordChanged};

// True while this program changes the password itself, which revokes its own old session.
inline const kit::Cell<bool> passwordChangeInFlightProvider{"passwordChangeInFlight", false};

}  // namespace core

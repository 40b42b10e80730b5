// How the service client tells the rest of the program that the session has ended.
#pragma once

#include "kit/state/container.h"

namespace core {

enum class SessionEndedReason { passwordChanged, tokenUnusable, accountDisabled };

// The tokens can no longer be renewed: the account signs out.
extern const kit::Cell<bool> sessionExpiredProvider;

// The service has ended the session. Whoever raises it writes the reason first.
extern const kit::Cell<bool> sessionRevokedProvider;
extern const kit::Cell<SessionEndedReason> sessionEndedReasonProvider;

// True while this program changes the password itself, which revokes its own old session.
extern const kit::Cell<bool> passwordChangeInFlightProvider;
// This program is just deleting the account, which ends all its sessions.
extern const kit::Cell<bool> accountDeletionInFlightProvider;

}  // namespace core

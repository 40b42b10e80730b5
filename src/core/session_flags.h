// How the service client tells the rest of the program that the session has ended.
#pragma once

#include "kit/state/news.h"

namespace core {

enum class SessionEndedReason { passwordChanged, tokenUnusable, accountDisabled, accountDeleted };

// The service has ended the session, or does not renew it. Until its user has been told and is
// signed out nothing is asked in his name, nor in a guest's. Whoever raises it writes the reason
// first.
extern const kit::Cell<bool> sessionRevokedProvider;
extern const kit::Cell<SessionEndedReason> sessionEndedReasonProvider;

// A sign-in ends, whichever way. Its account is still there: whatever is open gives back what it
// holds for it. Told again when the account goes after its user has been told.
extern const kit::Cell<kit::News<>> signInEndsProvider;

// True while this program changes the password itself, which revokes its own old session.
extern const kit::Cell<bool> passwordChangeInFlightProvider;

// Whether this program deletes the account, which ends all its sessions. Without an answer it may
// have happened.
enum class AccountDeletion { none, inFlight, unanswered };
extern const kit::Cell<AccountDeletion> accountDeletionProvider;

}  // namespace core

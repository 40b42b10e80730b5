#include "core/session_flags.h"

namespace core {

using kit::Keep;

const kit::Cell<bool> sessionRevokedProvider{"sessionRevoked", false, Keep::always};
const kit::Cell<SessionEndedReason> sessionEndedReasonProvider{
    "sessionEndedReason", SessionEndedReason::passwordChanged, Keep::always};
const kit::Cell<kit::News<>> signInEndsProvider{"signInEnds", {}, Keep::always};
const kit::Cell<bool> passwordChangeInFlightProvider{"passwordChangeInFlight", false, Keep::always};
const kit::Cell<AccountDeletion> accountDeletionProvider{"accountDeletion", AccountDeletion::none};

}  // namespace core

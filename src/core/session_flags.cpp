#include "core/session_flags.h"

namespace core {

const kit::Cell<bool> sessionExpiredProvider{"sessionExpired", false};
const kit::Cell<bool> sessionRevokedProvider{"sessionRevoked", false};
const kit::Cell<SessionEndedReason> sessionEndedReasonProvider{"sessionEndedReason",
                                                               SessionEndedReason::passwordChanged};
const kit::Cell<bool> passwordChangeInFlightProvider{"passwordChangeInFlight", false};
const kit::Cell<bool> accountDeletionInFlightProvider{"accountDeletionInFlight", false};

}  // namespace core

#include "host/messenger_provider.h"

namespace host {

const kit::Cell<const Messenger*> messengerProvider{"messenger", nullptr, kit::Keep::always};

}  // namespace host

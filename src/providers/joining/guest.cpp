#include "providers/joining/guest.h"

#include "providers/account/auth_notifier.h"
#include "providers/joining/join_values.h"
#include "storage/storage_service.h"

namespace providers {

void enterAsGuest(const kit::state::Reader& values, const QString& meetingId, const QString& name) {
  values.holder(authNotifierProvider)->giveUpSigningIn();
  const auto storage = values.read(services::storageServiceProvider);
  const auto way = joinValuesProvider(meetingId);
  auto entered = values.read(way);
  if (entered.isNewGuest && !storage->hasGuestChats()) {
    storage->renameGuest(name);
  } else {
    entered.isNewGuest = storage->guestName() != name;
    if (storage->becomeGuest(name)) values.endSession();
  }
  entered.guestName = name;
  values.set(way, entered);
}

}  // namespace providers

#include "providers/account/guest.h"

#include "storage/storage_service.h"

namespace providers {

void enterAsGuest(const kit::state::Reader& values, const QString& name) {
  if (values.read(services::storageServiceProvider)->becomeGuest(name)) values.endSession();
}

}  // namespace providers

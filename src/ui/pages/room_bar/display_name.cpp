#include "display_name.h"

#include "providers/account/auth_notifier.h"
#include "providers/meeting/room_values.h"
#include "providers/room/room_notifier.h"
#include "storage/storage_service.h"

using namespace Qt::StringLiterals;

namespace ui {

QString currentDisplayName(const kit::Container& values) {
  QStringList names;
  const auto room = values.read(providers::roomNotifierProvider);
  if (const auto* const self = room.localParticipant()) names += self->name;
  names += values.read(providers::guestDisplayNameProvider).value_or(QString());
  if (const auto user = values.read(providers::authNotifierProvider).user())
    names += {user->fullName(), user->username};
  for (const QString& name : names)
    if (const QString known = name.trimmed(); !known.isEmpty()) return known;
  return {};
}

kit::Task<> changeDisplayName(const kit::Container& values, QString name) {
  const bool guest = !values.read(providers::authNotifierProvider).isAuthenticated();
  const auto storage = values.read(services::storageServiceProvider);
  co_await values.holder(providers::roomNotifierProvider)->updateDisplayName(name);
  if (!guest) co_return;
  values.set(providers::guestDisplayNameProvider, name);
  co_await storage->setString(u"guest_display_name"_s, name);
}

}  // namespace ui

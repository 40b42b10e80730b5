#include "in_app_notification_model.h"

#include "services/notifications/notifications.h"

namespace ui {

void InAppNotificationModel::start() {
  follow(services::inAppNotificationProvider, [this](const auto& pending) {
    shown_ = !pending.isEmpty();
    if (shown_) {
      title_ = pending.first().title;
      text_ = pending.first().body;
    }
    Q_EMIT changed();
  });
}

void InAppNotificationModel::dismiss() {
  auto pending = container().read(services::inAppNotificationProvider);
  if (!pending.isEmpty()) pending.removeFirst();
  container().set(services::inAppNotificationProvider, pending);
}

}  // namespace ui

#include "services/notifications/notifications.h"

#include <stdexcept>

#include <QGuiApplication>

#include "kit/log.h"
#include "storage/storage_service.h"

using namespace Qt::StringLiterals;

namespace services {
namespace {

QString waitingPayload(const QString& meetingId) { return u"waiting:"_s + meetingId; }

// The same for every request about one meeting, in every run.
int idOf(const QString& payload) { return int(qHash(payload, size_t(0)) & 0x7fffffff); }

template <typename T>
std::shared_ptr<T> makeOne(kit::Ref) {
  return std::make_shared<T>();
}

}  // namespace

bool ChatNotificationService::appHasFocus() const {
  return QGuiApplication::applicationState() == Qt::ApplicationActive;
}

kit::Task<ChatNotificationPermission> ChatNotificationService::permissionStatus() {
  co_return ChatNotificationPermission::unavailable;
}

kit::Task<ChatNotificationPermission> ChatNotificationService::requestPermission() {
  co_return ChatNotificationPermission::unavailable;
}

void LocalNotifications::show(int, const QString&) {
  throw std::runtime_error("there are no system notifications");
}

void LocalNotifications::cancel(int) {}

void WaitingNotificationService::show(const QString& meetingId) {
  const QString payload = waitingPayload(meetingId);
  try {
    notifications_->show(idOf(payload), payload);
  } catch (...) {
    kit::logInfo(u"Waiting-room notification failed: "_s + kit::currentErrorText());
  }
}

void WaitingNotificationService::cancel(const QString& meetingId) {
  try {
    notifications_->cancel(idOf(waitingPayload(meetingId)));
  } catch (...) {
    // It is gone or never was.
  }
}

kit::Task<> BrowserNotificationPromptNotifier::enable() {
  const auto kept = self();
  const auto ask = ref().read(requestWebNotificationPermissionProvider);
  const NotificationAnswer answer = co_await ask();
  if (!alive()) co_return;
  if (answer != NotificationAnswer::undecided) setState(false);
  ref().invalidate(chatNotificationPermissionProvider);
  if (answer == NotificationAnswer::granted)
    co_await ref().read(pushNotificationServiceProvider)->start();
}

void BrowserNotificationPromptNotifier::dismiss() {
  setState(false);
  ref().read(storageServiceProvider)->setBool(u"browser_notification_prompt_dismissed"_s, true);
}

const kit::Provider<AskForNotifications> requestWebNotificationPermissionProvider{
    "requestWebNotificationPermission", [](kit::Ref) -> AskForNotifications {
      return []() -> kit::Task<NotificationAnswer> { co_return NotificationAnswer::unsupported; };
    }};

const kit::Provider<std::shared_ptr<PushNotificationService>> pushNotificationServiceProvider{
    "pushNotificationService", makeOne<PushNotificationService>};

const kit::Provider<std::shared_ptr<ChatNotificationService>> chatNotificationServiceProvider{
    "chatNotificationService", makeOne<ChatNotificationService>};

const kit::AsyncProvider<ChatNotificationPermission> chatNotificationPermissionProvider{
    "chatNotificationPermission",
    [](kit::Ref ref) { return ref.read(chatNotificationServiceProvider)->permissionStatus(); }};

const kit::Provider<std::shared_ptr<LocalNotifications>> localNotificationsProvider{
    "localNotifications", makeOne<LocalNotifications>};

const kit::Provider<std::shared_ptr<WaitingNotificationService>> waitingNotificationServiceProvider{
    "waitingNotificationService", [](kit::Ref ref) {
      return std::make_shared<WaitingNotificationService>(ref.read(localNotificationsProvider));
    }};

const kit::Cell<QString> chatNotificationTapProvider{"chatNotificationTap"};
const kit::Cell<QString> waitingNotificationTapProvider{"waitingNotificationTap"};
const kit::Cell<QList<InAppNotification>> inAppNotificationProvider{"inAppNotification"};
const kit::NotifierProvider<BrowserNotificationPromptNotifier> browserNotificationPromptProvider{
    "browserNotificationPrompt"};

}  // namespace services

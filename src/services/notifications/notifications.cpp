#include "services/notifications/notifications.h"

#include <QGuiApplication>

#include "l10n/localization.h"
#include "platform/desktop/notifications.h"
#include "storage/storage_service.h"

using namespace Qt::StringLiterals;

namespace services {
namespace {

const QString waitingPrefix = u"waiting:"_s;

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

LocalNotifications::LocalNotifications() = default;
LocalNotifications::~LocalNotifications() = default;

void LocalNotifications::show(int id, const QString& payload, const QString& title,
                              const QString& body) {
  if (!desktop_) {
    desktop_ = std::make_unique<platform::DesktopNotifications>();
    QObject::connect(desktop_.get(), &platform::DesktopNotifications::clicked, desktop_.get(),
                     [this](int clicked, const QByteArray& token) {
                       if (onTap) onTap(payloads_.value(clicked), token);
                     });
  }
  payloads_[id] = payload;
  desktop_->show(
      id, {title, body, l10n::texts().room_toastView(), payload.startsWith(waitingPrefix)});
}

void LocalNotifications::cancel(int id) {
  if (desktop_ && payloads_.remove(id)) desktop_->withdraw(id);
}

void openNotification(const kit::state::Reader& values, const QString& payload) {
  if (payload.startsWith(waitingPrefix))
    kit::happened(values, waitingNotificationTapProvider, payload.sliced(waitingPrefix.size()));
}

void WaitingNotificationService::show(const QString& meetingId, const QString& title,
                                      const QString& body) {
  const QString payload = waitingPrefix + meetingId;
  notifications_->show(idOf(payload), payload, title, body);
}

void WaitingNotificationService::cancel(const QString& meetingId) {
  notifications_->cancel(idOf(waitingPrefix + meetingId));
}

kit::Task<> BrowserNotificationPromptNotifier::enable() {
  const auto kept = self();
  const auto ask = ref().read(requestWebNotificationPermissionProvider);
  const NotificationAnswer answer = co_await ask();
  if (!alive()) co_return;
  if (answer != NotificationAnswer::undecided) setState(false);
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

const kit::Provider<std::shared_ptr<LocalNotifications>> localNotificationsProvider{
    "localNotifications", makeOne<LocalNotifications>};

const kit::Provider<std::shared_ptr<WaitingNotificationService>> waitingNotificationServiceProvider{
    "waitingNotificationService", [](kit::Ref ref) {
      return std::make_shared<WaitingNotificationService>(ref.read(localNotificationsProvider));
    }};

const kit::Cell<kit::News<QString>> chatNotificationTapProvider{"chatNotificationTap", {}};
const kit::Cell<kit::News<QString>> waitingNotificationTapProvider{"waitingNotificationTap", {}};
const kit::Cell<QList<InAppNotification>> inAppNotificationProvider{"inAppNotification", {}};
const kit::NotifierProvider<BrowserNotificationPromptNotifier> browserNotificationPromptProvider{
    "browserNotificationPrompt"};

}  // namespace services

// The places where the program would notify people outside its window. This desktop version shows
// no system notifications, so most of them do nothing; callers need not know.
#pragma once

#include <QList>

#include "kit/state/async_provider.h"
#include "kit/state/notifier.h"

namespace router {
class Router;
}

namespace services {

// Messages that reach a signed-in user while the program is closed.
class PushNotificationService {
 public:
  kit::Task<> start() { co_return; }
  kit::Task<> stop() { co_return; }
};

enum class ChatNotificationPermission { granted, denied, unavailable };

class ChatNotificationService {
 public:
  // Whether a window of the program is in front and active.
  bool appHasFocus() const;
  kit::Task<> show(QString, QString, QString) { co_return; }
  kit::Task<ChatNotificationPermission> permissionStatus();
  kit::Task<ChatNotificationPermission> requestPermission();
};

// What a desktop's notification service is asked; the one here refuses everything.
class LocalNotifications {
 public:
  virtual ~LocalNotifications() = default;
  virtual void show(int id, const QString& payload);
  virtual void cancel(int id);
};

// Tells a host that people are waiting to be let in. Failures are logged.
class WaitingNotificationService {
 public:
  explicit WaitingNotificationService(std::shared_ptr<LocalNotifications> notifications)
      : notifications_(std::move(notifications)) {}

  void show(const QString& meetingId);
  void cancel(const QString& meetingId);

 private:
  std::shared_ptr<LocalNotifications> notifications_;
};

class MeetingForegroundNotificationService {
 public:
  static void initialize(router::Router&) {}
  static void showOngoingMeeting(const QString&, const QString&) {}
};

// A banner inside the program's window.
struct InAppNotification {
  QString id;
  QString title;
  QString body;

  bool operator==(const InAppNotification&) const = default;
};

// Whether people are invited to turn system notifications on.
class BrowserNotificationPromptNotifier : public kit::Notifier<bool> {
 public:
  kit::Task<> enable();
  void dismiss();

 protected:
  bool build() override { return false; }
};

enum class NotificationAnswer { undecided, granted, denied, unsupported };
using AskForNotifications = std::function<kit::Task<NotificationAnswer>()>;

extern const kit::Provider<AskForNotifications> requestWebNotificationPermissionProvider;
extern const kit::Provider<std::shared_ptr<PushNotificationService>>
    pushNotificationServiceProvider;
extern const kit::Provider<std::shared_ptr<ChatNotificationService>>
    chatNotificationServiceProvider;
extern const kit::AsyncProvider<ChatNotificationPermission> chatNotificationPermissionProvider;
extern const kit::Provider<std::shared_ptr<LocalNotifications>> localNotificationsProvider;
extern const kit::Provider<std::shared_ptr<WaitingNotificationService>>
    waitingNotificationServiceProvider;

// The meeting whose notification was clicked; empty once the room has dealt with it.
extern const kit::Cell<QString> chatNotificationTapProvider;
extern const kit::Cell<QString> waitingNotificationTapProvider;

extern const kit::Cell<QList<InAppNotification>> inAppNotificationProvider;
extern const kit::NotifierProvider<BrowserNotificationPromptNotifier>
    browserNotificationPromptProvider;

}  // namespace services

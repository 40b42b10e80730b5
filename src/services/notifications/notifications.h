// The places where the program would notify people outside its window. A host is told of people who
// wait to be let in, and these people that they are in; the other places do nothing, and callers
// need not know.
#pragma once

#include <QList>
#include <QMap>

#include "kit/state/async_provider.h"
#include "kit/state/news.h"
#include "kit/state/notifier.h"

namespace router {
class Router;
}

namespace platform {
class DesktopNotifications;
}

namespace services {

// Messages that reach a signed-in user while the program is closed.
class PushNotificationService {
 public:
  kit::Task<> start() { co_return; }
  kit::Task<> stop() { co_return; }
};

class ChatNotificationService {
 public:
  virtual ~ChatNotificationService() = default;
  // Whether a window of the program is in front and active.
  virtual bool appHasFocus() const;
  kit::Task<> show(QString, QString, QString) { co_return; }
};

// What the desktop's notification service is asked. Does nothing where there is none.
class LocalNotifications {
 public:
  LocalNotifications();
  virtual ~LocalNotifications();
  virtual void show(int id, const QString& payload, const QString& title, const QString& body);
  virtual void cancel(int id);

  // Told what the notification was shown with, and the desktop's leave to bring the window to the
  // front.
  std::function<void(const QString& payload, const QByteArray& activationToken)> onTap;

 private:
  std::unique_ptr<platform::DesktopNotifications> desktop_;  // from the first one on
  QMap<int, QString> payloads_;
};

// The one that tells somebody who has waited that he is let in.
constexpr int admissionNotification = -1;

// Leads to what a notification was about.
void openNotification(const kit::state::Reader& values, const QString& payload);

// Tells a host that people are waiting to be let in: one notification for each meeting.
class WaitingNotificationService {
 public:
  explicit WaitingNotificationService(std::shared_ptr<LocalNotifications> notifications)
      : notifications_(std::move(notifications)) {}

  void show(const QString& meetingId, const QString& title, const QString& body);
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
extern const kit::Provider<std::shared_ptr<LocalNotifications>> localNotificationsProvider;
extern const kit::Provider<std::shared_ptr<WaitingNotificationService>>
    waitingNotificationServiceProvider;

// The meeting whose notification was clicked.
extern const kit::Cell<kit::News<QString>> chatNotificationTapProvider;
extern const kit::Cell<kit::News<QString>> waitingNotificationTapProvider;

extern const kit::Cell<QList<InAppNotification>> inAppNotificationProvider;
extern const kit::NotifierProvider<BrowserNotificationPromptNotifier>
    browserNotificationPromptProvider;

}  // namespace services

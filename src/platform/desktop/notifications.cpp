#include "platform/desktop/notifications.h"

#include <QDBusPendingCallWatcher>
#include <QGuiApplication>
#include <QPointer>

#include "kit/log.h"
#include "kit/tasks.h"

using namespace Qt::StringLiterals;

namespace platform {
namespace {

const QString notificationService = u"org.freedesktop.Notifications"_s;
const QString notificationPath = u"/org/freedesktop/Notifications"_s;
constexpr std::chrono::milliseconds moment(1000);

kit::Task<QDBusMessage> call(QDBusConnection bus, QString method, QVariantList arguments) {
  auto message = QDBusMessage::createMethodCall(notificationService, notificationPath,
                                                notificationService, method);
  message.setArguments(arguments);
  const kit::Completer<QDBusMessage> answer;
  QDBusPendingCallWatcher watcher(bus.asyncCall(message));
  QObject::connect(&watcher, &QDBusPendingCallWatcher::finished, &watcher,
                   [answer](QDBusPendingCallWatcher* done) { answer.complete(done->reply()); });
  co_return co_await answer;
}

}  // namespace

DesktopNotifications::DesktopNotifications(const QDBusConnection& bus) : bus_(bus) {
  const auto hear = [this](const QString& signal, const char* slot) {
    bus_.connect(notificationService, notificationPath, notificationService, signal, this, slot);
  };
  hear(u"ActivationToken"_s, SLOT(takeToken(uint, QString)));
  hear(u"ActionInvoked"_s, SLOT(takeClick(uint, QString)));
  hear(u"NotificationClosed"_s, SLOT(takeEnd(uint, uint)));
  connect(qGuiApp, &QGuiApplication::applicationStateChanged, this,
          [this](Qt::ApplicationState state) {
            if (state != Qt::ApplicationActive) return;
            sinceArrival_.setRemainingTime(moment);
            noticeOpening();
            // Critical ones never go by, and the program says the same.
            for (const auto& [key, place] : places_)
              if (place.ways.forgetsPast && place.wanted && place.wanted->somebodyWaits)
                withdraw(key);
          });
}

DesktopNotifications::~DesktopNotifications() {
  for (const auto& [key, place] : places_)
    if (place.id) call(bus_, u"CloseNotification"_s, {place.id}).detach();
}

void DesktopNotifications::want(int key, const std::optional<Message>& message) {
  Place& place = places_[key];
  place.wanted = message;
  if (bus_.isConnected() && !place.isBusy && place.wanted != place.shown) settle(key).detach();
}

kit::Task<std::optional<DesktopNotifications::Ways>> DesktopNotifications::askForWays(
    QDBusConnection bus) {
  const auto abilities = co_await call(bus, u"GetCapabilities"_s, {});
  if (abilities.type() == QDBusMessage::ErrorMessage) {
    kit::logInfo(u"[host] the desktop shows no notifications: "_s + abilities.errorMessage());
    co_return std::nullopt;
  }
  const auto server = co_await call(bus, u"GetServerInformation"_s, {});
  const QString name = server.arguments().value(0).toString();
  co_return Ways{
      .readsMarkup = abilities.arguments().value(0).toStringList().contains(u"body-markup"_s),
      .opensWindow = name == "gnome-shell"_L1,
      .forgetsPast = name == "Plasma"_L1};
}

// One call at a time: the desktop's own number, by which a message is replaced or taken back, comes
// with the answer.
kit::Task<> DesktopNotifications::settle(int key) {
  const QPointer<DesktopNotifications> open(this);
  const auto bus = bus_;
  Place& place = places_[key];
  place.isBusy = true;
  // Each time: another service may have taken the place of the former.
  const auto ways = co_await askForWays(bus);
  if (!open) co_return;
  if (!ways) {
    place = {};
    co_return;
  }
  place.ways = *ways;
  while (place.wanted != place.shown) {
    const auto wanted = place.wanted;
    auto asking = wanted ? call(bus, u"Notify"_s, argumentsFor(place.id, *wanted, *ways))
                         : call(bus, u"CloseNotification"_s, {place.id});
    const auto answer = co_await std::move(asking);
    const uint id = wanted ? answer.arguments().value(0).toUInt() : 0;
    if (!open) {
      // Nobody else knows the number by which it is taken back.
      if (id) call(bus, u"CloseNotification"_s, {id}).detach();
      co_return;
    }
    place.shown = wanted;
    place.id = id;
  }
  place.isBusy = false;
}

// Names of others stand in these texts: they must not become markup.
QVariantList DesktopNotifications::argumentsFor(uint id, const Message& message, const Ways& ways) {
  const QString body = ways.readsMarkup ? message.body.toHtmlEscaped() : message.body;
  const QStringList actions =
      ways.opensWindow ? QStringList() : QStringList{u"default"_s, message.open};
  // Of a program without an entry some keep no message that has gone by.
  QVariantMap hints{{u"desktop-entry"_s, QGuiApplication::desktopFileName()}};
  constexpr uchar critical = 2;
  if (ways.forgetsPast && message.somebodyWaits)
    hints[u"urgency"_s] = QVariant::fromValue(critical);
  else if (ways.forgetsPast)
    hints[u"resident"_s] = true;
  return {QCoreApplication::applicationName(),
          id,
          QCoreApplication::applicationName(),
          message.title,
          body,
          actions,
          hints,
          -1};
}

// --- What the desktop tells ---

std::map<int, DesktopNotifications::Place>::iterator DesktopNotifications::placeOf(uint id) {
  return std::ranges::find_if(places_, [id](const auto& one) { return id && one.second.id == id; });
}

void DesktopNotifications::takeToken(uint id, const QString& token) {
  if (placeOf(id) != places_.end()) token_ = token.toUtf8();
}

void DesktopNotifications::takeClick(uint id, const QString&) {
  const auto place = placeOf(id);
  if (place == places_.end()) return;
  const int key = place->first;
  withdraw(key);  // A "resident" one does not end with the click.
  Q_EMIT clicked(key, std::exchange(token_, {}));
}

void DesktopNotifications::takeEnd(uint id, uint reason) {
  constexpr uint byUser = 2;
  const auto place = placeOf(id);
  if (place == places_.end()) return;
  place->second.shown = std::nullopt;
  place->second.id = 0;
  if (reason != byUser || !place->second.ways.opensWindow) return;
  ended_ = place->first;
  sinceEnd_.setRemainingTime(moment);
  noticeOpening();
}

// Who opens the window himself does not tell of the click: the message ends, and the window comes
// to the front, in any order.
void DesktopNotifications::noticeOpening() {
  if (sinceEnd_.hasExpired() || sinceArrival_.hasExpired()) return;
  sinceEnd_ = {};
  Q_EMIT clicked(ended_, {});
}

}  // namespace platform

#include "platform/secrets_lock.h"

#include <QDBusConnection>
#include <QDBusError>
#include <QDBusMessage>
#include <QDBusMetaType>
#include <QDBusObjectPath>
#include <QDBusPendingCallWatcher>
#include <QDBusServiceWatcher>
#include <QDBusVariant>

#include "kit/tasks.h"

using namespace Qt::StringLiterals;

namespace platform {

// Hears how the user answered.
class SecretsAnswer : public QObject {
  Q_OBJECT
 public:
  kit::Completer<bool> agreed;

 public Q_SLOTS:
  void completed(bool dismissed, const QDBusVariant&) { agreed.complete(!dismissed); }
  void storeIsGone() { agreed.complete(false); }
};

namespace {

const QString store = u"org.freedesktop.secrets"_s;
const QString root = u"/org/freedesktop/secrets"_s;
using Paths = QList<QDBusObjectPath>;

// A desktop that is just starting gets the time to begin with it.
constexpr int longestSilenceMs = 10'000;

kit::Task<QDBusMessage> send(QDBusMessage call) {
  const kit::Completer<QDBusMessage> reply;
  QDBusPendingCallWatcher watcher(QDBusConnection::sessionBus().asyncCall(call, longestSilenceMs));
  QObject::connect(&watcher, &QDBusPendingCallWatcher::finished, &watcher,
                   [reply](QDBusPendingCallWatcher* done) { reply.complete(done->reply()); });
  co_return co_await reply;
}

// An error when there is no store.
kit::Task<QDBusMessage> ask(QString path, QString interface, QString method, QVariant value) {
  auto call =
      QDBusMessage::createMethodCall(store, path, u"org.freedesktop.Secret."_s + interface, method);
  call << value;
  co_return co_await send(call);
}

// KDE's own store, which asks for its password by itself. The library that keeps secrets there
// waits half a second for it, and then stays with another store for all of this run. Each question
// to one that is turned off would start it again.
kit::Task<bool> hasWallet() {
  static std::optional<bool> known;
  if (!known && qEnvironmentVariable("XDG_CURRENT_DESKTOP") == u"KDE") {
    const QString wallet = u"kwalletd"_s + qEnvironmentVariable("KDE_SESSION_VERSION");
    const auto reply = co_await send(QDBusMessage::createMethodCall(
        u"org.kde."_s + wallet, u"/modules/"_s + wallet, u"org.kde.KWallet"_s, u"networkWallet"_s));
    known = reply.type() != QDBusMessage::ErrorMessage;
  }
  co_return known.value_or(false);
}

QDBusObjectPath pathOf(const QDBusMessage& reply, int place) {
  return reply.arguments().value(place).value<QDBusObjectPath>();
}

bool isSilence(const QDBusMessage& reply) {
  const auto type = QDBusError(reply).type();
  return type == QDBusError::NoReply || type == QDBusError::Timeout || type == QDBusError::TimedOut;
}

bool isNoObject(const QDBusMessage& reply) {
  const auto type = QDBusError(reply).type();
  return type == QDBusError::UnknownObject || type == QDBusError::UnknownMethod;
}

// What has to be opened: all secrets of this program, or the place for new ones. None when the
// store does not answer, or has no such place.
kit::Task<std::optional<Paths>> lockedFor(SecretsFor purpose, QString service) {
  if (co_await hasWallet()) co_return Paths();
  qDBusRegisterMetaType<QMap<QString, QString>>();
  const auto ours = QVariant::fromValue(QMap<QString, QString>{{u"server"_s, service}});
  if (purpose == SecretsFor::writing) {
    const auto reply = co_await ask(root, u"Service"_s, u"ReadAlias"_s, u"default"_s);
    if (isSilence(reply)) co_return std::nullopt;
    const auto place = pathOf(reply, 0);
    if (place.path().size() <= 1) co_return Paths();
    // GNOME's names a new user's place before it has it, and its question there is never seen.
    const auto search = co_await ask(place.path(), u"Collection"_s, u"SearchItems"_s, ours);
    if (isSilence(search) || isNoObject(search)) co_return std::nullopt;
    co_return Paths{place};
  }
  const auto reply = co_await ask(root, u"Service"_s, u"SearchItems"_s, ours);
  if (isSilence(reply)) co_return std::nullopt;
  co_return qdbus_cast<Paths>(reply.arguments().value(1));
}

}  // namespace

kit::Task<bool> openSecrets(SecretsFor purpose, QString service) {
  auto bus = QDBusConnection::sessionBus();
  if (!bus.isConnected()) co_return true;
  const auto locked = co_await lockedFor(purpose, service);
  if (!locked) co_return false;
  if (locked->isEmpty()) co_return true;
  const auto reply = co_await ask(root, u"Service"_s, u"Unlock"_s, QVariant::fromValue(*locked));
  const QString question = pathOf(reply, 1).path();
  if (question.size() <= 1) co_return true;

  SecretsAnswer answer;
  bus.connect(store, question, u"org.freedesktop.Secret.Prompt"_s, u"Completed"_s, &answer,
              SLOT(completed(bool, QDBusVariant)));
  const QDBusServiceWatcher life(store, bus, QDBusServiceWatcher::WatchForUnregistration);
  QObject::connect(&life, &QDBusServiceWatcher::serviceUnregistered, &answer,
                   &SecretsAnswer::storeIsGone);
  const auto shown = co_await ask(question, u"Prompt"_s, u"Prompt"_s, QString());
  if (shown.type() == QDBusMessage::ErrorMessage) co_return true;
  const bool agreed = co_await answer.agreed;
  co_await kit::nextTurn();  // the answer is still being delivered
  co_return agreed;
}

kit::Task<bool> areSecretsLocked(QString service) {
  if (!QDBusConnection::sessionBus().isConnected()) co_return false;
  const auto locked = co_await lockedFor(SecretsFor::reading, service);
  co_return !locked || !locked->isEmpty();
}

}  // namespace platform

#include "secrets_lock.moc"

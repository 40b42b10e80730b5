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
#include "platform/secrets_question.h"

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

kit::Task<QDBusMessage> send(QDBusMessage call, int patienceMs = longestSilenceMs) {
  const kit::Completer<QDBusMessage> reply;
  QDBusPendingCallWatcher watcher(QDBusConnection::sessionBus().asyncCall(call, patienceMs));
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

kit::Task<QDBusMessage> askWallet(QString method, QVariantList values,
                                  int patienceMs = longestSilenceMs) {
  const QString wallet = u"kwalletd"_s + qEnvironmentVariable("KDE_SESSION_VERSION");
  auto call = QDBusMessage::createMethodCall(u"org.kde."_s + wallet, u"/modules/"_s + wallet,
                                             u"org.kde.KWallet"_s, method);
  call.setArguments(values);
  co_return co_await send(call, patienceMs);
}

// The name of KDE's own store, empty without one. The library that keeps secrets there waits half a
// second for it, and then stays with another store for all of this run. Each question to one that
// is turned off would start it again.
kit::Task<QString> findWallet() {
  static std::optional<QString> name;
  if (!name && qEnvironmentVariable("XDG_CURRENT_DESKTOP") == u"KDE") {
    const auto reply = co_await askWallet(u"networkWallet"_s, {});
    const bool isThere = reply.type() != QDBusMessage::ErrorMessage;
    name = isThere ? reply.arguments().value(0).toString() : QString();
  }
  co_return name.value_or(QString());
}

kit::Task<bool> isWalletLocked(QString wallet) {
  const auto reply = co_await askWallet(u"isOpen"_s, {wallet});
  co_return reply.type() != QDBusMessage::ErrorMessage && !reply.arguments().value(0).toBool();
}

// The library opens it, too, but some versions do not wait for a password for longer than 25 s.
kit::Task<bool> openWallet(QString wallet, QString service) {
  if (!co_await isWalletLocked(wallet)) co_return true;
  constexpr int asLongAsItTakes = std::numeric_limits<int>::max();
  constexpr qlonglong noWindow = 0;
  const SecretsQuestion question;
  const auto reply = co_await askWallet(u"open"_s, {wallet, noWindow, service}, asLongAsItTakes);
  co_return reply.type() == QDBusMessage::ErrorMessage || reply.arguments().value(0).toInt() >= 0;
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
  const QString wallet = co_await findWallet();
  if (!wallet.isEmpty()) co_return co_await openWallet(wallet, service);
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
  const SecretsQuestion isAsked;
  const auto shown = co_await ask(question, u"Prompt"_s, u"Prompt"_s, QString());
  if (shown.type() == QDBusMessage::ErrorMessage) co_return true;
  const bool agreed = co_await answer.agreed;
  co_await kit::nextTurn();  // the answer is still being delivered
  co_return agreed;
}

kit::Task<bool> areSecretsLocked(QString service) {
  if (!QDBusConnection::sessionBus().isConnected()) co_return false;
  const QString wallet = co_await findWallet();
  if (!wallet.isEmpty()) co_return co_await isWalletLocked(wallet);
  const auto locked = co_await lockedFor(SecretsFor::reading, service);
  co_return !locked || !locked->isEmpty();
}

}  // namespace platform

#include "secrets_lock.moc"

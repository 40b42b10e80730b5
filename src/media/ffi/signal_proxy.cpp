#include "media/ffi/signal_proxy.h"

#include <QPointer>
#include <QSslSocket>
#include <QTimer>

#include "media/capture/worker.h"
#include "platform/open_connections.h"
#include "platform/web_proxy.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace media::ffi {
namespace {

// Until the server answers somebody who comes, and somebody who comes back.
constexpr auto answerTakes = 10s;
constexpr auto answerToReturnTakes = 5s;
constexpr auto betweenTries = 500ms;
constexpr auto lastWords = 3s;
// The library misses a dead line only after 15 s.
constexpr auto longestSilence = 4s;

// Some know their server by its web address.
QUrl asWebSocket(QUrl url) {
  if (url.scheme() == u"https") url.setScheme(u"wss"_s);
  if (url.scheme() == u"http") url.setScheme(u"ws"_s);
  return url;
}

constexpr char wholeText = '\x81', signOfLife = '\x8a';

// As a WebSocket's client sends up to 125 bytes, with a mask that changes nothing.
QByteArray frame(char kind, QLatin1String text) {
  constexpr char masked = '\x80';
  return QByteArray(1, kind)
      .append(static_cast<char>(masked | text.size()))
      .append(4, '\0')
      .append(text.data(), text.size());
}

WorkerThread& signalling() {
  static WorkerThread* const thread = [] {
    qAddPostRoutine([] { delete &signalling(); });
    return new WorkerThread(u"signalling"_s);
  }();
  return *thread;
}

// Waits until it is done: a goodbye has to be on its way before another line says the next one.
template <typename Act>
void runThere(SignalProxy* proxy, Act act) {
  QMetaObject::invokeMethod(proxy, std::move(act), Qt::BlockingQueuedConnection);
}

template <typename Known>
Known copyFrom(SignalProxy* proxy, const Known& known) {
  Known copy;
  runThere(proxy, [&] { copy = known; });
  return copy;
}

// Small messages follow each other: none of them may wait until the former one is acknowledged.
template <typename Reader>
void pump(QTcpSocket* from, QTcpSocket* to, Reader readAlong) {
  to->setSocketOption(QAbstractSocket::LowDelayOption, 1);
  const auto pass = [=] {
    QByteArray bytes = from->readAll();
    readAlong(bytes);
    to->write(bytes);
  };
  QObject::connect(from, &QTcpSocket::readyRead, to, pass);
  QObject::connect(from, &QTcpSocket::disconnected, to, &QTcpSocket::disconnectFromHost);
  pass();
}

}  // namespace

std::shared_ptr<SignalProxy> SignalProxy::to(QUrl server) {
  auto* const made = new SignalProxy(std::move(server));
  made->moveToThread(signalling().context()->thread());
  return {made, [](SignalProxy* proxy) {
            signalling().post([proxy] {
              proxy->close();
              QTimer::singleShot(lastWords, proxy, &QObject::deleteLater);
              connect(proxy->thread(), &QThread::finished, proxy, &QObject::deleteLater);
            });
          }};
}

SignalProxy::SignalProxy(QUrl server) : server_(asWebSocket(std::move(server))) {
  listen(QHostAddress::LocalHost);
  connect(this, &QTcpServer::newConnection, this, [this] {
    while (auto* const library = nextPendingConnection()) admit(library);
  });
}

QString SignalProxy::entrance() const {
  QUrl url = server_;
  url.setScheme(u"ws"_s);
  url.setHost(u"127.0.0.1"_s);
  url.setPort(serverPort());
  return url.toString();
}

void SignalProxy::beginToWait() {
  runThere(this, [this] { waits_ = true; });
}

void SignalProxy::interrupt() {
  runThere(this, [this] {
    for (auto* const open : findChildren<QTcpSocket*>(Qt::FindDirectChildrenOnly)) open->abort();
  });
}

void SignalProxy::shut(QLatin1String message) {
  runThere(this, [&] {
    close();
    for (auto* const open : findChildren<QTcpSocket*>(Qt::FindDirectChildrenOnly)) {
      open->disconnect();
      if (!open->inherits("QSslSocket")) {
        delete open;  // the library's, with the line that is still being opened for it
        continue;
      }
      // The server's line stays as long as this object: closed at once, it could take the message
      // back.
      open->write(frame(wholeText, message));
      open->flush();
    }
  });
}

void SignalProxy::onGoodbye(Goodbye call) {
  runThere(this, [&] { goodbyeCame_ = std::move(call); });
}

void SignalProxy::onRefusal(Refusal call) {
  runThere(this, [&] { refusalCame_ = std::move(call); });
}

bool SignalProxy::interject(const QByteArray& message) {
  bool isTold = false;
  runThere(this, [&] {
    if (!told_.isAtRest()) return;
    for (auto* const open : findChildren<QTcpSocket*>(Qt::FindDirectChildrenOnly))
      if (!open->inherits("QSslSocket")) isTold = open->write(message) > 0;
  });
  return isTold;
}

void SignalProxy::call() {
  runThere(this, [this] {
    if (!said_->isAtRest()) return;  // the rest of a message is on its way
    for (auto* const server : findChildren<QSslSocket*>(Qt::FindDirectChildrenOnly)) {
      server->write(frame(signOfLife, {}));
      server->flush();
    }
  });
}

bool SignalProxy::isAnyLine(bool (*is)(const QAbstractSocket&)) {
  bool isAny = false;
  runThere(this, [&] {
    for (const auto* const server : findChildren<QSslSocket*>(Qt::FindDirectChildrenOnly))
      isAny = isAny || is(*server);
  });
  return isAny;
}

bool SignalProxy::mayBeCutOff() { return isAnyLine(platform::isOldWay); }
bool SignalProxy::isHeard() { return isAnyLine(platform::isHeard); }

std::optional<MediaError> SignalProxy::failure() { return copyFrom(this, failure_); }
SignalReader SignalProxy::told() { return copyFrom(this, told_); }

// Reads what the server tells the library, and takes its goodbye out. Nothing follows that but the
// end of the line.
void SignalProxy::hear(QTcpSocket* server, QTcpSocket* library, QByteArray& bytes) {
  told_.take(bytes);
  if (refusalCame_)
    for (const QString& sid : told_.refused())
      WorkerThread::toApplication([call = refusalCame_, sid] { call(sid); });
  const auto last = told_.goodbye();
  if (!last && told_.isAtRest()) bytes += told_.takeNewest();
  if (!last || !goodbyeCame_) return;
  server->disconnect(library);
  const auto pass = [to = QPointer(library), goodbye = bytes.last(last)] {
    signalling().post([=] {
      if (!to) return;
      to->write(goodbye);
      to->disconnectFromHost();
    });
  };
  bytes.chop(last);
  WorkerThread::toApplication(
      [call = goodbyeCame_, why = told_.goodbyeReason(), pass] { call(why, pass); });
}

// Takes its request, which is meant for another host.
void SignalProxy::admit(QTcpSocket* library) {
  connect(library, &QTcpSocket::disconnected, library, &QObject::deleteLater);
  connect(library, &QTcpSocket::readyRead, this, [this, library] {
    if (!library->peek(library->bytesAvailable()).contains("\r\n\r\n")) return;
    disconnect(library, &QTcpSocket::readyRead, this, nullptr);
    QByteArray request = library->readAll();
    request.replace("127.0.0.1:" + QByteArray::number(serverPort()),
                    server_.authority(QUrl::FullyEncoded).toLatin1());
    lead(library, request);
  });
}

void SignalProxy::lead(QTcpSocket* library, const QByteArray& request) {
  auto* const search = new QTimer(library);
  search->setInterval(betweenTries);
  search->callOnTimeout(search, [=, this,
                                 promptly = std::make_shared<platform::PromptConnecting>(
                                     server_, platform::webProxyFor(server_), *search)] {
    knock(search, library, request);
  });
  if (waits_) search->start();
  knock(search, library, request);
}

// While a line is cut the system tries again ever more seldom. So others try beside it, and the
// first to get through stays.
void SignalProxy::knock(QTimer* search, QTcpSocket* library, const QByteArray& request) {
  auto* const attempt = new QObject(search);
  auto* const server = new QSslSocket(attempt);
  auto* const limit = new QTimer(attempt);
  const auto miss = [=, this] {
    const bool isDistrusted = server->error() == QAbstractSocket::SslHandshakeFailedError;
    failure_.emplace(server->errorString(),
                     isDistrusted ? MediaProblem::notSecure : MediaProblem::other);
    limit->stop();
    server->disconnect(search);
    attempt->deleteLater();
    if (!waits_) return library->abort();
    if (!search->isActive()) search->start();
  };
  limit->callOnTimeout(search, miss);
  limit->start(waits_ ? answerToReturnTakes : answerTakes);
  connect(server, &QSslSocket::errorOccurred, search, miss);

  const bool isSecure = server_.scheme() == u"wss";
  const auto ready = isSecure ? &QSslSocket::encrypted
                              : static_cast<void (QSslSocket::*)()>(&QSslSocket::connected);
  connect(server, ready, search, [=] {
    search->stop();
    for (auto* const other : QObjectList(search->children()))
      if (other != attempt) delete other;
    limit->start();
    server->write(request);
  });
  // Once it answers, it stays until both have said everything.
  connect(server, &QSslSocket::readyRead, search, [=, this] {
    failure_.reset();
    limit->stop();
    server->disconnect(search);
    server->setParent(this);
    search->deleteLater();
    connect(server, &QSslSocket::disconnected, server, &QObject::deleteLater);
    platform::endWhenUnheard(*server, longestSilence);
    told_ = {};
    said_ = std::make_shared<SignalReader>();
    said_->take(request);
    // Once it has closed the line, the library waits for the server's answer for ever. What stands
    // between may acknowledge what no server hears.
    pump(library, server, [server, said = said_](const QByteArray& bytes) {
      said->take(bytes);
      if (said->isClosed()) QTimer::singleShot(lastWords, server, &QAbstractSocket::abort);
    });
    pump(server, library, [=, this](QByteArray& bytes) { hear(server, library, bytes); });
  });

  server->setProxy(platform::webProxyFor(server_));
  const auto port = static_cast<quint16>(server_.port(isSecure ? 443 : 80));
  if (isSecure)
    server->connectToHostEncrypted(server_.host(), port);
  else
    server->connectToHost(server_.host(), port);
}

}  // namespace media::ffi

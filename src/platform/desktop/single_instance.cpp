#include "platform/desktop/single_instance.h"

#include <chrono>
#include <thread>

#include <sys/file.h>
#include <sys/socket.h>
#include <unistd.h>

#include <QDeadlineTimer>
#include <QJsonDocument>
#include <QJsonObject>
#include <QLocalSocket>
#include <QStandardPaths>

#include "kit/log.h"

using namespace Qt::StringLiterals;

namespace platform {
namespace {

// A message is one line of JSON, answered by one byte.
// No start has arguments for a longer one: refused, it would try again and again.
constexpr qint64 longestMessage = 1024 * 1024;
constexpr int patience = 10000;  // Milliseconds; the first instance may still be starting.

bool isSameUser(const QLocalSocket& socket) {
  ucred peer{};
  socklen_t size = sizeof peer;
  return getsockopt(int(socket.socketDescriptor()), SOL_SOCKET, SO_PEERCRED, &peer, &size) == 0 &&
         peer.uid == geteuid();
}

QByteArray encode(const SecondStart& start) {
  const QJsonObject message{{u"link"_s, start.link},
                            {u"activation"_s, QString::fromUtf8(start.activationToken)},
                            {u"display"_s, start.display},
                            {u"lastUse"_s, qint64(start.lastUse.count())}};
  return QJsonDocument(message).toJson(QJsonDocument::Compact) + '\n';
}

SecondStart decode(const QByteArray& line) {
  const QJsonObject message = QJsonDocument::fromJson(line).object();
  return {message["link"_L1].toString(), message["activation"_L1].toString().toUtf8(),
          message["display"_L1].toString(), kit::Duration(message["lastUse"_L1].toInteger())};
}

}  // namespace

SingleInstance::SingleInstance(const QString& name, QString folder) {
  if (folder.isEmpty()) folder = QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation);
  socketPath_ = folder + u'/' + name + u".socket"_s;
  lock_.setFileName(folder + u'/' + name + u".lock"_s);
  first_ = folder.isEmpty() || !lock_.open(QIODevice::ReadWrite) || takeLock();
}

SingleInstance::~SingleInstance() = default;

// The system drops the lock with its process, however that ended.
bool SingleInstance::takeLock() {
  return flock(lock_.handle(), LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

void SingleInstance::listen(Listener listener) {
  listener_ = std::move(listener);
  QObject::connect(&server_, &QLocalServer::newConnection, &server_, [this] {
    while (QLocalSocket* socket = server_.nextPendingConnection()) take(socket);
  });
  // Holding the lock, a socket that is there was left by an instance that has died.
  QLocalServer::removeServer(socketPath_);
  if (!server_.listen(socketPath_))
    kit::logWarning(u"[host] no links from later starts: "_s + server_.errorString());
}

void SingleInstance::release() {
  server_.close();
  lock_.close();
  // Whoever still waits for an answer is the next.
  qDeleteAll(server_.findChildren<QLocalSocket*>());
}

void SingleInstance::take(QLocalSocket* socket) {
  QObject::connect(socket, &QLocalSocket::disconnected, socket, &QObject::deleteLater);
  if (!isSameUser(*socket)) {
    kit::logWarning(u"[host] refused a message of another user"_s);
    socket->abort();
    return;
  }
  socket->setReadBufferSize(longestMessage);
  const auto read = [this, socket] {
    if (!socket->canReadLine()) {
      if (socket->bytesAvailable() >= longestMessage) socket->abort();
      return;
    }
    if (!listener_(decode(socket->readLine()))) return;
    socket->write("\n");
    socket->disconnectFromServer();
  };
  QObject::connect(socket, &QLocalSocket::readyRead, socket, read);
  if (socket->bytesAvailable() > 0) read();
}

bool SingleInstance::handOver(const SecondStart& start) {
  QDeadlineTimer found(patience);
  while (!first_ && !found.hasExpired()) {
    QLocalSocket socket;
    socket.connectToServer(socketPath_);
    if (socket.waitForConnected(patience)) {
      if (!isSameUser(socket)) return false;
      socket.write(encode(start));
      // However busy it is: it answers, or it ends.
      if (socket.waitForReadyRead(-1)) return true;
      found.setRemainingTime(patience);
    }
    first_ = takeLock();
    if (!first_) std::this_thread::sleep_for(std::chrono::milliseconds(50));
  }
  return false;
}

}  // namespace platform

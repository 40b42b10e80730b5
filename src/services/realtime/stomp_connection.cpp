#include "services/realtime/stomp_connection.h"

#include <QTimer>

#include "platform/web_proxy.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace services {
namespace {

constexpr kit::Duration beat = 10s;
constexpr kit::Duration longestGreeting = 30s;
constexpr std::chrono::milliseconds longestFarewell = 2s;
constexpr quint64 longestMessage = 64 * 1024 * 1024;
// Services take no longer ones from us, but put frames together again.
constexpr qsizetype longestPiece = 8 * 1024;

// Where a piece ends that begins at `at`: never within a character.
qsizetype endOfPiece(const QByteArray& text, qsizetype at) {
  auto end = std::min(at + longestPiece, text.size());
  while (end < text.size() && (text[end] & 0xC0) == 0x80) --end;
  return end;
}

// Lets a socket end by itself: its last frames arrive, the service confirms, both hang up.
void dismiss(QWebSocket* socket) {
  QObject::connect(socket, &QWebSocket::disconnected, socket, &QObject::deleteLater);
  QObject::connect(socket, &QWebSocket::textMessageReceived, socket, [socket](const QString& text) {
    if (text.startsWith(u"RECEIPT")) socket->close();
  });
  QTimer::singleShot(longestFarewell, socket, [socket] {
    socket->abort();
    socket->deleteLater();
  });
  const StompFrame farewell{u"DISCONNECT"_s, {{u"receipt"_s, u"bye"_s}}, {}};
  socket->sendTextMessage(QString::fromUtf8(farewell.toBytes()));
}

}  // namespace

StompConnection::StompConnection(const QString& url, QList<std::pair<QString, QString>> identity,
                                 std::shared_ptr<kit::Clock> clock, Events events)
    : socket_(new QWebSocket),
      clock_(std::move(clock)),
      events_(std::move(events)),
      longestSilence_(longestGreeting) {
  socket_->setMaxAllowedIncomingMessageSize(longestMessage);
  QObject::connect(socket_, &QWebSocket::connected, socket_, [this, identity] {
    connecting_.reset();
    heard();
    StompFrame hello{u"CONNECT"_s, identity, {}};
    hello.headers.emplace_back(u"accept-version"_s, u"1.0,1.1,1.2"_s);
    hello.headers.emplace_back(u"heart-beat"_s, u"10000,10000"_s);
    send(hello);
  });
  QObject::connect(socket_, &QWebSocket::textMessageReceived, socket_,
                   [this](const QString& text) { received(text.toUtf8()); });
  QObject::connect(socket_, &QWebSocket::binaryMessageReceived, socket_,
                   [this](const QByteArray& bytes) { received(bytes); });
  QObject::connect(socket_, &QWebSocket::disconnected, socket_,
                   [this] { end(socket_->closeReason()); });
  QObject::connect(socket_, qOverload<QAbstractSocket::SocketError>(&QWebSocket::error), socket_,
                   [this] { end(socket_->errorString()); });
  heard();
  const QUrl address(url);
  const auto proxy = platform::webProxyFor(address);
  connecting_.emplace(address, proxy, *socket_);
  socket_->setProxy(proxy);
  socket_->open(address);
}

StompConnection::~StompConnection() {
  socket_->disconnect();
  if (isConnected()) {
    dismiss(socket_);
  } else {
    socket_->abort();
    socket_->deleteLater();
  }
}

bool StompConnection::send(const StompFrame& frame) {
  if (refused_ || ended_ || !socket_->isValid()) return false;
  const QByteArray text = frame.toBytes(reader_.escapes());
  for (qsizetype at = 0; at < text.size();) {
    const auto end = endOfPiece(text, at);
    if (socket_->sendTextMessage(QString::fromUtf8(text.sliced(at, end - at))) <= 0) return false;
    at = end;
  }
  return true;
}

void StompConnection::received(const QByteArray& message) {
  if (refused_ || ended_) return;
  heard();
  const auto frames = reader_.read(message);
  if (!frames) return end(u"a malformed frame"_s);
  // Whoever hears of a frame may destroy this object.
  const std::weak_ptr<bool> life = life_;
  const auto onFrame = events_.frame;
  for (const auto& frame : *frames) {
    if (frame.command == u"ERROR") refused();
    if (frame.command == u"CONNECTED")
      begin(frame);
    else
      onFrame(frame);
    if (life.expired() || refused_ || ended_) return;
  }
}

void StompConnection::begin(const StompFrame& greeting) {
  connected_ = true;
  // Version 1.0 knows no heart-beats.
  const auto wishes =
      (reader_.version() == u"1.0" ? QString() : greeting.header(u"heart-beat")).split(u',');
  const auto agreed = [&](int place) {
    const auto wish = std::chrono::milliseconds(wishes.value(place).toLongLong());
    return wish > 0ms ? std::max<kit::Duration>(beat, wish) : kit::Duration{0};
  };
  longestSilence_ = 2 * agreed(0);
  heard();
  if (const auto period = agreed(1); period > kit::Duration{0})
    heartBeat_ = clock_->every(period, [this] { socket_->sendTextMessage(u"\n"_s); });
  const auto connected = events_.connected;
  connected();
}

// The service's last word: it hangs up, or else we do.
void StompConnection::refused() {
  refused_ = true;
  heartBeat_.cancel();
  silence_ = clock_->after(longestFarewell, [this] { end(u"refused"_s); });
}

void StompConnection::heard() {
  silence_.cancel();
  if (longestSilence_ > kit::Duration{0})
    silence_ = clock_->after(longestSilence_, [this] { end(u"the service fell silent"_s); });
}

void StompConnection::end(const QString& reason) {
  if (std::exchange(ended_, true)) return;
  connecting_.reset();
  silence_.cancel();
  heartBeat_.cancel();
  const auto ended = events_.ended;
  ended(reason);
}

}  // namespace services

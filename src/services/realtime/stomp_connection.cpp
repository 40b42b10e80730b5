#include "services/realtime/stomp_connection.h"

#include <QTimer>

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace services {
namespace {

constexpr kit::Duration beat = 10s;
constexpr kit::Duration longestGreeting = 30s;
constexpr quint64 longestMessage = 64 * 1024 * 1024;

// Lets a socket end by itself: its last frames arrive, the service confirms, both hang up.
void dismiss(QWebSocket* socket) {
  QObject::connect(socket, &QWebSocket::disconnected, socket, &QObject::deleteLater);
  QObject::connect(socket, &QWebSocket::textMessageReceived, socket, [socket](const QString& text) {
    if (text.startsWith(u"RECEIPT")) socket->close();
  });
  QTimer::singleShot(2s, socket, [socket] {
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
  socket_->open(QUrl(url));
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
  return !ended_ && socket_->isValid() &&
         socket_->sendTextMessage(QString::fromUtf8(frame.toBytes())) > 0;
}

void StompConnection::received(const QByteArray& message) {
  heard();
  const auto frames = StompFrame::readAll(message);
  if (!frames) return end(u"a malformed frame"_s);
  // Whoever hears of a frame may destroy this object.
  const std::weak_ptr<bool> life = life_;
  const auto onFrame = events_.frame;
  for (const auto& frame : *frames) {
    if (frame.command == u"CONNECTED")
      begin(frame);
    else
      onFrame(frame);
    if (life.expired() || ended_) return;
  }
}

void StompConnection::begin(const StompFrame& greeting) {
  connected_ = true;
  const auto wishes = greeting.header(u"heart-beat").split(u',');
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

void StompConnection::heard() {
  silence_.cancel();
  if (longestSilence_ > kit::Duration{0})
    silence_ = clock_->after(longestSilence_, [this] { end(u"the service fell silent"_s); });
}

void StompConnection::end(const QString& reason) {
  if (std::exchange(ended_, true)) return;
  silence_.cancel();
  heartBeat_.cancel();
  const auto ended = events_.ended;
  ended(reason);
}

}  // namespace services

#include "media/late_goodbye.h"

#include <QDir>

#include "kit/jwt.h"
#include "platform/web_proxy.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace media {
namespace {

// The server, by itself.
constexpr auto noticingTakes = 20s;
constexpr auto oneAttempt = 3s;
constexpr std::chrono::milliseconds afterRefusal = 500ms;

QList<LateGoodbye*> unsaid;
kit::Completer<> silence;  // when none is unsaid any more

QString roomIn(const QString& token) {
  const auto claims = kit::jwtClaims(token);
  const auto* const grants = claims ? kit::member(*claims, "video") : nullptr;
  return grants ? kit::textMember(*grants, "room").value_or(QString()) : QString();
}

// As a client that takes its connection up again.
QNetworkRequest requestTo(QUrl server, const QString& token, const QString& sid) {
  server.setPath(QDir::cleanPath(server.path() + u"/rtc"_s));
  server.setQuery(u"reconnect=1&sid="_s + sid);
  QNetworkRequest request(server);
  request.setRawHeader("Authorization", "Bearer " + token.toLatin1());
  return request;
}

}  // namespace

void LateGoodbye::say(const QUrl& server, const QString& token, const QString& sid) {
  if (unsaid.isEmpty()) silence = {};
  unsaid += new LateGoodbye(server, token, sid);
}

void LateGoodbye::takeBack(const QString& token) {
  const QString room = roomIn(token);
  for (auto* const one : QList(unsaid))
    if (one->room_ == room) delete one;
}

kit::Task<> LateGoodbye::allSaid() {
  if (unsaid.isEmpty()) co_return;
  const auto said = silence;
  co_await said;
}

LateGoodbye::LateGoodbye(const QUrl& server, const QString& token, const QString& sid)
    : request_(requestTo(server, token, sid)),
      room_(roomIn(token)),
      end_(noticingTakes),
      proxy_(platform::webProxyFor(server)),
      promptly_(server, proxy_, socket_) {
  // The server takes whoever has this identity now for the one who comes back, and then tells him
  // who is there. Only who finds himself among them may go.
  connect(&socket_, &QWebSocket::binaryMessageReceived, this, [this, sid](const QByteArray& news) {
    if (news.contains(sid.toLatin1())) socket_.sendTextMessage(goodbyeMessage);
  });
  connect(&socket_, &QWebSocket::connected, this, [this] {
    isHeard_ = true;
    next_.start(oneAttempt);
  });
  const auto goOn = [this] { next_.start(isHeard_ ? 0ms : afterRefusal); };
  connect(&socket_, &QWebSocket::disconnected, this, goOn);
  connect(&socket_, qOverload<QAbstractSocket::SocketError>(&QWebSocket::error), this, goOn);
  next_.setSingleShot(true);
  connect(&next_, &QTimer::timeout, this, [this] {
    if (isHeard_ || end_.hasExpired())
      deleteLater();
    else
      reach();
  });
  socket_.setProxy(proxy_);
  reach();
}

LateGoodbye::~LateGoodbye() {
  socket_.disconnect(this);
  socket_.abort();
  unsaid.removeOne(this);
  if (unsaid.isEmpty()) silence.complete();
}

void LateGoodbye::reach() {
  socket_.abort();
  next_.start(oneAttempt);
  socket_.open(request_);
}

}  // namespace media

#include "core/network/network_sender.h"

#include <QNetworkProxyFactory>
#include <QNetworkReply>
#include <QUuid>

#include "config/env_config.h"
#include "core/network/origin.h"
#include "core/network/transfer.h"
#include "core/network/upload_body.h"
#include "kit/tasks.h"
#include "l10n/localization.h"

using namespace Qt::StringLiterals;

namespace core {
namespace {

constexpr int mostRedirects = 5;
constexpr kit::Duration longestIdle = std::chrono::seconds(2);
constexpr kit::Duration longestIdleForReads = std::chrono::minutes(1);
constexpr qint64 mebibyte = 1024 * 1024;
constexpr qint64 longestAnswer = 64 * mebibyte;
constexpr qint64 longestFile = 2048 * mebibyte;
constexpr qint64 longestPiece = 1 * mebibyte;
// An answer that comes more slowly than this, over a while, is none.
constexpr qint64 slowestPerSecond = 4096;

QUrl addressOf(const HttpRequest& request) {
  QString address = config::EnvConfig::current().apiBaseUrl + request.path;
  if (!request.query.isEmpty()) address += u'?' + kit::encodeQuery(request.query);
  return QUrl::fromEncoded(address.toUtf8());
}

// Qt gives the password to proxies that are only a tunnel. What travels openly is read and passed
// on by the proxy, which asks for it in a header.
QByteArray proxyPassword(const QUrl& address) {
  if (address.scheme() != u"http") return {};
  const auto proxy = QNetworkProxyFactory::proxyForQuery(QNetworkProxyQuery(address)).value(0);
  const bool reads = proxy.capabilities().testFlag(QNetworkProxy::CachingCapability);
  if (!reads || proxy.user().isEmpty()) return {};
  return "Basic " + (proxy.user() + u':' + proxy.password()).toUtf8().toBase64();
}

// A line break would begin another header.
QByteArray headerValue(const QString& value) {
  return value.toUtf8().replace('\r', "").replace('\n', "");
}

Trouble troubleOf(const QNetworkReply& reply) {
  switch (reply.error()) {
    case QNetworkReply::TimeoutError:
      return Trouble::timeout;
    case QNetworkReply::OperationCanceledError:
      return Trouble::cancelled;
    case QNetworkReply::SslHandshakeFailedError:
      return Trouble::notSecure;
    case QNetworkReply::ProxyAuthenticationRequiredError:
      return Trouble::proxyWantsPassword;
    case QNetworkReply::ProxyConnectionRefusedError:
    case QNetworkReply::ProxyConnectionClosedError:
    case QNetworkReply::ProxyNotFoundError:
    case QNetworkReply::ProxyTimeoutError:
      return Trouble::proxySilent;
    case QNetworkReply::ConnectionRefusedError:
    case QNetworkReply::RemoteHostClosedError:
    case QNetworkReply::HostNotFoundError:
    case QNetworkReply::TemporaryNetworkFailureError:
    case QNetworkReply::NetworkSessionFailedError:
    case QNetworkReply::UnknownNetworkError:
    case QNetworkReply::ContentReSendError:
      return Trouble::offline;
    default:
      return Trouble::unexpected;
  }
}

int statusOf(const QNetworkReply& reply) {
  return reply.attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
}

bool isGood(const QNetworkReply& reply) { return statusOf(reply) >= 200 && statusOf(reply) < 300; }

// What has come of a body that goes to a transfer; another one stays where it is.
void passOn(QNetworkReply& reply, Transfer& transfer) {
  if (!isGood(reply)) return;
  const QVariant size = reply.header(QNetworkRequest::ContentLengthHeader);
  while (reply.bytesAvailable() > 0)
    transfer.take(reply.read(longestPiece), size.isValid() ? size.toLongLong() : -1);
}

HttpResponse responseOf(QNetworkReply& reply) {
  HttpResponse response;
  response.status = statusOf(reply);
  for (const auto& [name, value] : reply.rawHeaderPairs())
    response.headers.emplace_back(QString::fromUtf8(name), QString::fromUtf8(value));
  response.body = reply.readAll();
  return response;
}

// Most errors behind those of the connection repeat a bad status. With a good one, or none, the
// answer itself is garbled.
bool brokeOff(const QNetworkReply& reply) {
  return reply.error() != QNetworkReply::NoError &&
         (reply.error() < QNetworkReply::ContentAccessDenied ||
          reply.error() == QNetworkReply::ContentReSendError || statusOf(reply) < 400);
}

}  // namespace

NetworkSender::NetworkSender(std::shared_ptr<kit::Clock> clock, kit::Duration longestSilence)
    : clock_(std::move(clock)), longestSilence_(longestSilence) {}

kit::Task<HttpResponse> NetworkSender::send(HttpRequest request) {
  const auto kept = shared_from_this();
  QUrl address = addressOf(request);
  for (int redirects = 0;; ++redirects) {
    auto channel = channelFor(request);
    HttpResponse response = co_await exchange(channel, request, address);
    // Services say this to a connection that nobody has used for a while, and Qt takes it for the
    // answer to the next call there. Others of the channel may have heard it, too.
    if (response.status == 408 && request.method == "GET") {
      for (auto* const line : {&calls_, &files_})
        if (line->channel == channel) line->channel = nullptr;
      channel = channelFor(request);
      response = co_await exchange(channel, request, address);
    }
    const QString location = response.header(u"location");
    const bool moved = response.status >= 300 && response.status < 400 && !location.isEmpty();
    if (!moved || request.method != "GET") co_return response;

    const QUrl next = address.resolved(QUrl(location));
    const bool safe = next.scheme() == u"https" || next.scheme() == address.scheme();
    if (!safe || redirects == mostRedirects) throw HttpFailure(Trouble::sentAstray);
    if (!sameOrigin(next, address)) request.headers.clear();
    address = next;
  }
}

kit::Task<HttpResponse> NetworkSender::exchange(std::shared_ptr<Channel> channel,
                                                HttpRequest request, QUrl address) {
  // Waiting here for others to end is not the service's silence.
  const auto place = co_await channel->places.take();
  const auto transfer = request.transfer;
  if (transfer && transfer->isCancelled()) throw HttpFailure(Trouble::cancelled);
  const std::unique_ptr<QNetworkReply, void (*)(QNetworkReply*)> reply(
      start(channel->manager, request, address), [](QNetworkReply* r) { r->deleteLater(); });
  auto* running = reply.get();
  // Ends our listening; the reply has listeners of its own, which close its connection.
  const QObject listener;
  std::exception_ptr givenUp;
  const auto giveUpWith = [&](std::exception_ptr failure) {
    if (!givenUp) givenUp = std::move(failure);
    running->abort();
  };
  const auto giveUp = [&](Trouble trouble) {
    giveUpWith(std::make_exception_ptr(HttpFailure(trouble)));
  };
  qint64 passedOn = 0;
  const auto passOnTo = [&](Transfer& to) {
    passedOn += running->bytesAvailable();
    try {
      passOn(*running, to);
    } catch (...) {
      giveUpWith(std::current_exception());
    }
  };
  auto* const taker = request.expectsFile ? transfer.get() : nullptr;
  if (taker) running->setReadBufferSize(longestPiece);
  if (transfer) transfer->stop_ = [&] { giveUp(Trouble::cancelled); };

  kit::Timer silence;
  std::optional<kit::Duration> asked;  // since the whole question is out
  kit::Duration storing{};             // what the service may need for a long file
  const auto heard = [&] {
    const auto now = clock_->monotonic();
    if (!asked) asked = now;
    const auto late =
        *asked + 4 * longestSilence_ + storing +
        std::chrono::seconds((passedOn + running->bytesAvailable()) / slowestPerSecond);
    silence = clock_->after(std::clamp<kit::Duration>(late - now, {}, longestSilence_ + storing),
                            [&] { giveUp(Trouble::timeout); });
  };
  heard();
  // Sending takes as long as it takes, but it gets on.
  const auto whole = running->request().header(QNetworkRequest::ContentLengthHeader).toLongLong();
  QObject::connect(running, &QNetworkReply::uploadProgress, &listener, [&](qint64 sent) {
    asked.reset();
    if (sent == whole) storing = std::chrono::seconds(whole / mebibyte);
    heard();
    // Qt says at the end that nothing is sent.
    if (transfer && sent > 0) transfer->sent(sent, whole);
  });
  QObject::connect(running, &QNetworkReply::metaDataChanged, &listener, [&] {
    heard();
    // Only what goes on to somebody is fetched in portions.
    if (!isGood(*running)) running->setReadBufferSize(0);
  });
  const qint64 limit = request.expectsFile ? longestFile : longestAnswer;
  QObject::connect(running, &QNetworkReply::readyRead, &listener, [&] {
    // Giving up ends this call here and now; nothing of it may be touched behind that.
    if (running->bytesAvailable() > limit) return giveUp(Trouble::answerTooLong);
    heard();
    if (taker) passOnTo(*taker);
  });

  const kit::Completer<> finished;
  QObject::connect(running, &QNetworkReply::finished, &listener,
                   [finished] { finished.complete(); });
  if (!running->isFinished()) co_await finished;

  if (transfer) transfer->stop_ = nullptr;
  if (!givenUp && brokeOff(*running)) throw HttpFailure(troubleOf(*running));
  if (!givenUp && taker) passOnTo(*taker);
  if (givenUp) std::rethrow_exception(givenUp);
  co_return responseOf(*running);
}

// Long transfers must not take the few connections to the service from the short calls. What
// changes something does not travel on a connection that may have died while nobody used it: it
// could not be tried again. Neither does a question after a longer pause: while the computer slept,
// a firewall may have forgotten the connection, and nobody would answer there.
std::shared_ptr<NetworkSender::Channel> NetworkSender::channelFor(const HttpRequest& request) {
  const bool isFile = std::holds_alternative<FormData>(request.body) || request.expectsFile;
  const bool isRead = request.method == "GET";
  Line& line = isFile ? files_ : isRead ? calls_ : changes_;
  const auto now = clock_->steadyNow();
  const auto longest = isRead ? longestIdleForReads : longestIdle;
  const bool isStale = line.channel.use_count() == 1 && now - line.lastUse > longest;
  if (!line.channel || isStale) {
    // One of its answers may be at work further down the stack.
    line.channel.reset(new Channel, [](Channel* old) { old->deleteLater(); });
  }
  line.lastUse = now;
  return line.channel;
}

QNetworkReply* NetworkSender::start(QNetworkAccessManager& manager, const HttpRequest& request,
                                    const QUrl& address) {
  QNetworkRequest call(address);
  call.setAttribute(QNetworkRequest::RedirectPolicyAttribute,
                    QNetworkRequest::ManualRedirectPolicy);
  call.setAttribute(QNetworkRequest::Http2AllowedAttribute, false);
  // A session is known by its token alone; nothing of one may pass to the next.
  for (const auto attribute :
       {QNetworkRequest::CookieLoadControlAttribute, QNetworkRequest::CookieSaveControlAttribute,
        QNetworkRequest::AuthenticationReuseAttribute})
    call.setAttribute(attribute, QNetworkRequest::Manual);
  call.setRawHeader("Accept", "application/json");
  call.setRawHeader("Accept-Language", l10n::texts().localeName().toLatin1());
  // What is packed for the way has no size that progress could be told from.
  if (request.transfer) call.setRawHeader("Accept-Encoding", "identity");
  if (const auto password = proxyPassword(address); !password.isEmpty())
    call.setRawHeader("Proxy-Authorization", password);
  const bool form = std::holds_alternative<FormData>(request.body);
  const QByteArray boundary = QUuid::createUuid().toByteArray(QUuid::Id128);
  call.setRawHeader("Content-Type",
                    form ? "multipart/form-data; boundary=" + boundary : "application/json");
  for (const auto& [name, value] : request.headers)
    call.setRawHeader(headerValue(name), headerValue(value));

  if (request.method == "GET") return manager.get(call);
  auto body = std::make_unique<UploadBody>(request.body, boundary);
  call.setHeader(QNetworkRequest::ContentLengthHeader, body->bytesAvailable());
  call.setAttribute(QNetworkRequest::DoNotBufferUploadDataAttribute, true);
  auto* reply = manager.sendCustomRequest(call, request.method, body.get());
  body.release()->setParent(reply);
  return reply;
}

}  // namespace core

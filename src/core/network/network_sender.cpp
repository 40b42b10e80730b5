#include "core/network/network_sender.h"

#include <QHttpMultiPart>
#include <QNetworkReply>

#include "config/env_config.h"
#include "kit/tasks.h"

using namespace Qt::StringLiterals;

namespace core {
namespace {

constexpr int mostRedirects = 5;
constexpr qint64 mebibyte = 1024 * 1024;
constexpr qint64 longestAnswer = 64 * mebibyte;
constexpr qint64 longestFile = 2048 * mebibyte;

QUrl addressOf(const HttpRequest& request) {
  QString address = config::EnvConfig::current().apiBaseUrl + request.path;
  if (!request.query.isEmpty()) address += u'?' + kit::encodeQuery(request.query);
  return QUrl::fromEncoded(address.toUtf8());
}

// Within quotes of a form's header.
QString quoted(QString text) {
  return u'"' + text.replace(u'"', u"%22"_s).replace(u'\r', u"%0D"_s).replace(u'\n', u"%0A"_s) +
         u'"';
}

QHttpMultiPart* newMultiPart(const FormData& form) {
  auto* parts = new QHttpMultiPart(QHttpMultiPart::FormDataType);
  const auto add = [parts](const QString& disposition, const QString& type,
                           const QByteArray& body) {
    QHttpPart part;
    part.setRawHeader("Content-Disposition", ("form-data; " + disposition.toUtf8()));
    if (!type.isEmpty()) part.setRawHeader("Content-Type", type.toLatin1());
    part.setBody(body);
    parts->append(part);
  };
  for (const auto& [name, value] : form.fields)
    add(u"name="_s + quoted(name), QString(), value.toUtf8());
  for (const auto& file : form.files)
    add(u"name="_s + quoted(file.field) + u"; filename="_s + quoted(file.fileName),
        file.contentType, file.bytes);
  return parts;
}

// A line break would begin another header.
QByteArray headerValue(const QString& value) {
  return value.toUtf8().replace('\r', "").replace('\n', "");
}

HttpFailure failureOf(const QNetworkReply& reply) {
  using Kind = HttpFailure::Kind;
  switch (reply.error()) {
    case QNetworkReply::TimeoutError:
      return HttpFailure(Kind::timeout);
    case QNetworkReply::OperationCanceledError:
      return HttpFailure(Kind::cancelled);
    case QNetworkReply::SslHandshakeFailedError:
      return HttpFailure(Kind::other, "The connection to the service is not secure");
    case QNetworkReply::ConnectionRefusedError:
    case QNetworkReply::RemoteHostClosedError:
    case QNetworkReply::HostNotFoundError:
    case QNetworkReply::TemporaryNetworkFailureError:
    case QNetworkReply::NetworkSessionFailedError:
    case QNetworkReply::UnknownNetworkError:
      return HttpFailure(Kind::connection);
    default:
      return HttpFailure(Kind::other);
  }
}

HttpResponse responseOf(QNetworkReply& reply) {
  HttpResponse response;
  response.status = reply.attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
  for (const auto& [name, value] : reply.rawHeaderPairs())
    response.headers.emplace_back(QString::fromUtf8(name), QString::fromUtf8(value));
  response.body = reply.readAll();
  return response;
}

// Errors up to this one are the connection's; the others repeat a status.
bool brokeOff(const QNetworkReply& reply) {
  return reply.error() != QNetworkReply::NoError &&
         reply.error() < QNetworkReply::ContentAccessDenied;
}

bool sameOrigin(const QUrl& a, const QUrl& b) {
  const auto port = [](const QUrl& url) { return url.port(url.scheme() == u"https" ? 443 : 80); };
  return a.scheme() == b.scheme() && a.host() == b.host() && port(a) == port(b);
}

}  // namespace

NetworkSender::NetworkSender(std::shared_ptr<kit::Clock> clock, kit::Duration longestSilence)
    : clock_(std::move(clock)), longestSilence_(longestSilence) {}

kit::Task<HttpResponse> NetworkSender::send(HttpRequest request) {
  const auto kept = shared_from_this();
  QUrl address = addressOf(request);
  for (int redirects = 0;; ++redirects) {
    HttpResponse response = co_await exchange(request, address);
    const QString location = response.header(u"location");
    const bool moved = response.status >= 300 && response.status < 400 && !location.isEmpty();
    if (!moved || request.method != "GET") co_return response;

    const QUrl next = address.resolved(QUrl(location));
    const bool safe = next.scheme() == u"https" || next.scheme() == address.scheme();
    if (!safe || redirects == mostRedirects)
      throw HttpFailure(HttpFailure::Kind::other, "The service sent the call astray");
    if (!sameOrigin(next, address)) request.headers.clear();
    address = next;
  }
}

kit::Task<HttpResponse> NetworkSender::exchange(HttpRequest request, QUrl address) {
  const std::unique_ptr<QNetworkReply, void (*)(QNetworkReply*)> reply(
      start(request, address), [](QNetworkReply* r) { r->deleteLater(); });
  auto* running = reply.get();
  std::optional<HttpFailure> givenUp;
  const auto giveUp = [&](HttpFailure failure) {
    if (!givenUp) givenUp = std::move(failure);
    running->abort();
  };

  kit::Timer silence;
  const auto heard = [&] {
    silence =
        clock_->after(longestSilence_, [&] { giveUp(HttpFailure(HttpFailure::Kind::timeout)); });
  };
  heard();
  // Sending takes as long as it takes.
  QObject::connect(running, &QNetworkReply::uploadProgress, running, [&](qint64 sent, qint64 all) {
    if (sent < all)
      silence.cancel();
    else
      heard();
  });
  QObject::connect(running, &QNetworkReply::metaDataChanged, running, heard);
  const qint64 limit = request.expectsFile ? longestFile : longestAnswer;
  QObject::connect(running, &QNetworkReply::readyRead, running, [&] {
    if (running->bytesAvailable() > limit)
      giveUp(HttpFailure(HttpFailure::Kind::other, "The service's answer is too long"));
    else
      heard();
  });

  const kit::Completer<> finished;
  QObject::connect(running, &QNetworkReply::finished, running, [finished] { finished.complete(); });
  if (!running->isFinished()) co_await finished;
  running->disconnect();

  if (givenUp) throw *givenUp;
  if (brokeOff(*running)) throw failureOf(*running);
  co_return responseOf(*running);
}

QNetworkReply* NetworkSender::start(const HttpRequest& request, const QUrl& address) {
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
  const auto* form = std::get_if<FormData>(&request.body);
  if (!form) call.setRawHeader("Content-Type", "application/json");
  for (const auto& [name, value] : request.headers)
    call.setRawHeader(headerValue(name), headerValue(value));

  auto& manager = form || request.expectsFile ? files_ : calls_;
  if (request.method == "GET") return manager.get(call);
  if (form) {
    auto* parts = newMultiPart(*form);
    auto* reply = manager.sendCustomRequest(call, request.method, parts);
    parts->setParent(reply);
    return reply;
  }
  const auto* json = std::get_if<kit::Json>(&request.body);
  return manager.sendCustomRequest(call, request.method,
                                   json ? kit::toJsonBytes(*json) : QByteArray());
}

}  // namespace core

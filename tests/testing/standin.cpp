#include "testing/standin.h"

#include <csignal>

#include <sys/prctl.h>

#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QRegularExpression>
#include <QUrlQuery>
#include <QUuid>

#include "testing/testing.h"

using namespace Qt::StringLiterals;

namespace testing_kit {
namespace {

QByteArray exchange(const QByteArray& method, const QUrl& url, const QByteArray& body) {
  QNetworkAccessManager network;
  QNetworkRequest request(url);
  request.setHeader(QNetworkRequest::ContentTypeHeader, u"application/json"_s);
  const std::unique_ptr<QNetworkReply> reply(network.sendCustomRequest(request, method, body));
  waitUntil([&] { return reply->isFinished(); });
  const auto bytes = reply->readAll();
  if (reply->error() != QNetworkReply::NoError)
    throw std::runtime_error((url.path() + u": "_s + reply->errorString()).toStdString() + " " +
                             bytes.toStdString());
  return bytes;
}

}  // namespace

Standin::Standin() : secret_(QUuid::createUuid().toString(QUuid::Id128)) {
  // The service ends with the test program, also when that crashes.
  process_.setChildProcessModifier([] { prctl(PR_SET_PDEATHSIG, SIGTERM); });
  process_.setStandardErrorFile(QProcess::nullDevice());
  start();

  auto config = before_;
  config.apiBaseUrl = address("api");
  config.wsBaseUrl = address("ws");
  config.liveKitUrl = address("media");
  config.webAppBaseUrl = address("web");
  config::EnvConfig::replaceCurrent(config);
}

Standin::~Standin() {
  config::EnvConfig::replaceCurrent(before_);
  stop();
}

void Standin::start() {
  process_.start(u"node"_s, {u"" STANDIN_FOLDER "/main.js"_s, u"--port"_s, portOf("api"),
                             u"--media-port"_s, portOf("media"), u"--secret"_s, secret_});
  while (!process_.canReadLine())
    if (!process_.waitForReadyRead(20'000))
      throw std::runtime_error("The stand-in service does not start: node standin/main.js");
  addresses_ = kit::parseJson(process_.readLine()).value();
}

void Standin::stop() {
  process_.terminate();
  if (!process_.waitForFinished(5'000)) {
    process_.kill();
    process_.waitForFinished();
  }
}

// Any free one the first time.
QString Standin::portOf(std::string_view name) const {
  return QString::number(QUrl(kit::textMember(addresses_, name).value_or(QString())).port(0));
}

void Standin::kill() {
  process_.kill();
  process_.waitForFinished();
}

QString Standin::address(std::string_view name) const {
  return kit::textMember(addresses_, name).value();
}

void Standin::inRoom(const QString& event, const QString& meeting, const QString& identity,
                     std::initializer_list<std::pair<QString, QString>> options) {
  QUrl url(address("media").replace(u"ws:"_s, u"http:"_s) + u"/test/"_s + event);
  QUrlQuery query{{u"room"_s, meeting}, {u"identity"_s, identity}};
  for (const auto& [name, value] : options) query.addQueryItem(name, value);
  url.setQuery(query);
  exchange("GET", url, {});
}

int Standin::callsTo(const QString& path) {
  const auto answer = get(u"/requests"_s);
  const auto& requests = answer.at("requests");
  return static_cast<int>(std::count_if(requests.begin(), requests.end(), [&](const auto& call) {
    return kit::textMember(call, "path") == path;
  }));
}

QString Standin::codeSentTo(const QString& email) {
  static const QRegularExpression code(u"^\\d{6}$"_s);
  QString newest;
  const auto answer = get(u"/mails"_s);
  for (const auto& mail : answer.at("mails")) {
    const auto text = kit::textMember(mail, "text").value_or(QString());
    if (kit::textMember(mail, "to") == email && code.match(text).hasMatch()) newest = text;
  }
  return newest;
}

kit::Json Standin::control(const QByteArray& method, const QString& path, const kit::Json& body) {
  const QByteArray answer =
      exchange(method, QUrl(address("test") + path), method == "GET" ? "" : kit::toJsonBytes(body));
  return kit::parseJson(answer).value_or(kit::Json());
}

}  // namespace testing_kit

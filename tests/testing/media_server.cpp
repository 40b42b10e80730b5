#include "testing/media_server.h"

#include <csignal>
#include <stdexcept>

#include <sys/prctl.h>

#include <QJsonDocument>
#include <QJsonObject>
#include <QNetworkAccessManager>
#include <QNetworkReply>

#include "media/media_client.h"
#include "testing/testing.h"

using namespace Qt::StringLiterals;

namespace media_test {

MediaServer::MediaServer() {
  process_.setChildProcessModifier([] { prctl(PR_SET_PDEATHSIG, SIGTERM); });
  process_.setProcessChannelMode(QProcess::ForwardedErrorChannel);
  process_.start(u"node"_s, {u"" MEDIA_SERVER_FOLDER "/server.js"_s});
  while (!process_.canReadLine())
    if (!process_.waitForReadyRead(20'000))
      throw std::runtime_error("The media server does not start");
  url_ = QJsonDocument::fromJson(process_.readLine())[u"url"].toString();
}

MediaServer::~MediaServer() {
  process_.kill();
  process_.waitForFinished();
}

QString MediaServer::token(const QString& room, const QString& identity, const QString& grants) {
  const QByteArray answer = grants.isEmpty()
                                ? control(u"token"_s, room, identity)
                                : control(u"token"_s, room, identity, {{u"grants"_s, grants}});
  return QString::fromUtf8(answer.mid(1, answer.size() - 2));
}

QByteArray MediaServer::control(const QString& name, const QString& room, const QString& identity,
                                std::initializer_list<std::pair<QString, QString>> options) {
  QUrl url(QString(url_).replace(u"ws:"_s, u"http:"_s) + u"/test/"_s + name);
  QUrlQuery query{{u"room"_s, room}, {u"identity"_s, identity}};
  for (const auto& [key, value] : options) query.addQueryItem(key, value);
  url.setQuery(query);
  QNetworkAccessManager network;
  const std::unique_ptr<QNetworkReply> reply(network.get(QNetworkRequest(url)));
  if (!testing_kit::waitUntil([&] { return reply->isFinished(); }) ||
      reply->error() != QNetworkReply::NoError)
    throw std::runtime_error("media server: " + reply->readAll().toStdString());
  return reply->readAll();
}

QJsonArray MediaServer::state() {
  return QJsonDocument::fromJson(control(u"state"_s, {}, {})).array();
}

std::string whyNoMedia() {
  const QString missing = media::createMediaClient()->unavailableReason();
  if (!missing.isEmpty()) throw std::runtime_error(missing.toStdString());
  if (ensureAddress()) return {};
  return "only a loopback interface here, and no permission to add another address";
}

}  // namespace media_test

#include "providers/shared_media/embed_check.h"

#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QTimer>

#include "kit/tasks.h"
#include "kit/uri.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

constexpr std::chrono::seconds patience(3);

YoutubeEmbedStatus meaningOf(int httpStatus) {
  switch (httpStatus) {
    case 200:
      return YoutubeEmbedStatus::embeddable;
    case 401:
    case 403:
      return YoutubeEmbedStatus::blocked;
    case 400:
    case 404:
      return YoutubeEmbedStatus::unavailable;
    default:
      return YoutubeEmbedStatus::unknown;
  }
}

}  // namespace

kit::Task<YoutubeEmbedStatus> checkYoutubeEmbeddable(config::VideoSite site, QString videoId) {
  const kit::QueryItems query{{u"url"_s, site.watchUrl + u"?v="_s + videoId},
                              {u"format"_s, u"json"_s}};
  const QString address = site.embedInfoUrl + u'?' + kit::encodeQuery(query);
  const std::unique_ptr<QNetworkAccessManager, void (*)(QObject*)> network(
      new QNetworkAccessManager, [](QObject* object) { object->deleteLater(); });
  auto* const reply = network->get(QNetworkRequest(QUrl::fromEncoded(address.toUtf8())));
  QTimer::singleShot(patience, reply, &QNetworkReply::abort);
  // The status is all we want: nobody waits for a slow body.
  const kit::Completer<> answered;
  const auto end = [answered] { answered.complete(); };
  QObject::connect(reply, &QNetworkReply::metaDataChanged, reply, end);
  QObject::connect(reply, &QNetworkReply::finished, reply, end);
  co_await answered;
  co_return meaningOf(reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt());
}

}  // namespace providers

/*
 * Uploads a video to a meeting as a form and looks up the URL for playing a stored object. Both go
 * through the shared ApiClient; the upload returns the reply's object as raw JSON, the lookup an
 * optional text.
 */
#include "data/datasources/shared_media_remote_datasource.h"

using namespace Qt::StringLiterals;

namespace data {

using core::ApiEndpoints;
using kit::Json;
using kit::Task;

Task<Json> SharedMediaRemoteDatasource::uploadVideo(QString meetingId, QByteArray bytes,
                                                    QString mimeType, QString fileName) {
  // The form and the by-value parameters live in the coroutine, so they last until the upload has
  // been answered.
  const auto form = fileForm(bytes, mimeType, fileName);
  const auto path = ApiEndpoints::sharedMediaUpload(meetingId);
  const auto reply = co_await client_->post(path, form);
  co_return objectIn(reply.data);
}

Task<std::optional<QString>> SharedMediaRemoteDatasource::playbackUrl(const QString& meetingId,
                                                                      const QString& objectKey) {
  return reading(client_->get(ApiEndpoints::sharedMediaLink(meetingId), {{u"key"_s, objectKey}}),
                 [](const Json& reply) {
                   const auto url = kit::textMember(reply, "url");
                   // An empty URL counts as none, so a caller that gets a value has some text to
                   // open.
                   return url && !url->isEmpty() ? url : std::nullopt;
                 });
}

const kit::Provider<std::shared_ptr<SharedMediaRemoteDatasource>>
    sharedMediaRemoteDatasourceProvider{
        "sharedMediaRemoteDatasource", [](kit::Ref ref) {
          return std::make_shared<SharedMediaRemoteDatasource>(ref.read(core::apiClientProvider));
        }};

}  // namespace data

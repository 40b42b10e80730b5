#include "data/repositories/shared_media_repository.h"

using namespace Qt::StringLiterals;

namespace data {

using core::ApiEndpoints;
using kit::Json;
using kit::Task;

Task<Json> SharedMediaRepository::uploadVideo(QString meetingId, QByteArray bytes, QString mimeType,
                                              QString fileName) {
  const auto form = fileForm(bytes, mimeType, fileName);
  const auto path = ApiEndpoints::sharedMediaUpload(meetingId);
  const auto reply = co_await client_->post(path, form);
  co_return objectIn(reply.data);
}

Task<std::optional<QString>> SharedMediaRepository::playbackUrl(const QString& meetingId,
                                                                const QString& objectKey) {
  return reading(client_->get(ApiEndpoints::sharedMediaLink(meetingId), {{u"key"_s, objectKey}}),
                 [](const Json& reply) {
                   const auto url = kit::textMember(reply, "url");
                   return url && !url->isEmpty() ? url : std::nullopt;
                 });
}

const kit::Provider<std::shared_ptr<SharedMediaRepository>> sharedMediaRepositoryProvider{
    "sharedMediaRepository", [](kit::Ref ref) {
      return std::make_shared<SharedMediaRepository>(ref.read(core::apiClientProvider));
    }};

}  // namespace data

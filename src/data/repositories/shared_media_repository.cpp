#include "data/repositories/shared_media_repository.h"

using namespace Qt::StringLiterals;

namespace data {

using core::ApiEndpoints;
using kit::Json;
using kit::Task;

Task<Json> SharedMediaRepository::uploadVideo(QString meetingId, core::FormData::File file,
                                              ChatToken token,
                                              std::shared_ptr<core::Transfer> transfer) {
  const auto form = fileForm(std::move(file));
  const auto path = ApiEndpoints::sharedMediaUpload(meetingId);
  const auto reply =
      co_await client_->post(path, form, {}, chatTokenHeader(token), std::move(transfer));
  co_return objectIn(reply.data);
}

Task<std::optional<QString>> SharedMediaRepository::playbackUrl(const QString& meetingId,
                                                                const QString& objectKey,
                                                                const ChatToken& token) {
  return reading(client_->get(ApiEndpoints::sharedMediaLink(meetingId), {{u"key"_s, objectKey}},
                              chatTokenHeader(token)),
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

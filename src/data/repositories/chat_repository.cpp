#include "data/repositories/chat_repository.h"

using namespace Qt::StringLiterals;

namespace data {

using core::ApiEndpoints;
using kit::Json;
using kit::Task;

namespace {

ChatHistoryResult readHistory(const Json& reply) {
  return {.messages = lenientList<ChatMessageModel>(reply, "messages"),
          .readers = lenientList<ChatReader>(reply, "readState"),
          .sent = static_cast<qsizetype>(memberOf(reply, "messages").size())};
}

}  // namespace

Task<ChatHistoryResult> ChatRepository::getHistory(const QString& meetingId, const ChatToken& token,
                                                   std::int64_t limit,
                                                   std::optional<std::int64_t> sinceId) {
  kit::QueryItems query;
  if (sinceId) query += {u"sinceId"_s, QString::number(*sinceId)};
  query += {u"limit"_s, QString::number(limit)};
  return reading(client_->get(ApiEndpoints::chatHistory(meetingId), query, chatTokenHeader(token)),
                 readHistory);
}

Task<Json> ChatRepository::getAttachmentLinks(const QString& meetingId, std::int64_t attachmentId,
                                              const ChatToken& token) {
  return reading(client_->get(ApiEndpoints::chatAttachmentLinks(meetingId, attachmentId), {},
                              chatTokenHeader(token)),
                 [](const Json& reply) { return Json(objectIn(reply)); });
}

Task<std::optional<Json>> ChatRepository::unfurl(const QString& meetingId, const QString& url,
                                                 const ChatToken& token) {
  return reading(
      client_->get(ApiEndpoints::chatUnfurl(meetingId), {{u"url"_s, url}}, chatTokenHeader(token)),
      [](const Json& reply) {
        const auto& preview = memberOf(reply, "preview");
        return preview.is_object() ? std::optional<Json>(preview) : std::nullopt;
      });
}

Task<Json> ChatRepository::uploadAttachment(QString meetingId, core::FormData::File file,
                                            ChatToken token) {
  const auto form = fileForm(std::move(file));
  const auto path = ApiEndpoints::chatAttachments(meetingId);
  const auto reply = co_await client_->post(path, form, {}, chatTokenHeader(token));
  co_return objectIn(reply.data);
}

const kit::Provider<std::shared_ptr<ChatRepository>> chatRepositoryProvider{
    "chatRepository", [](kit::Ref ref) {
      return std::make_shared<ChatRepository>(ref.read(core::apiClientProvider));
    }};

}  // namespace data

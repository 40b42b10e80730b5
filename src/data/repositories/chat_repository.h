// The chat of a running meeting: its history, its files and previews of links.
#pragma once

#include "data/models/chat.h"
#include "data/repositories/replies.h"

namespace data {

struct ChatHistoryResult {
  QList<ChatMessageModel> messages;
  QList<ChatReader> readers;
  qsizetype sent = 0;  // messages, with those that nobody can read
  friend bool operator==(const ChatHistoryResult&, const ChatHistoryResult&) = default;
};

class ChatRepository {
 public:
  explicit ChatRepository(std::shared_ptr<core::ApiClient> client) : client_(std::move(client)) {}

  // Only what is newer than message `sinceId`, when it is given.
  kit::Task<ChatHistoryResult> getHistory(const QString& meetingId, const ChatToken& token,
                                          std::int64_t limit = 200,
                                          std::optional<std::int64_t> sinceId = std::nullopt);
  // "viewUrl", "downloadUrl", "thumbnailUrl"
  kit::Task<kit::Json> getAttachmentLinks(const QString& meetingId, std::int64_t attachmentId,
                                          const ChatToken& token);
  // "url", "title", "description", "imageUrl", "siteName"; none when there is no preview.
  kit::Task<std::optional<kit::Json>> unfurl(const QString& meetingId, const QString& url,
                                             const ChatToken& token);
  // What the message to come says about the file.
  kit::Task<kit::Json> uploadAttachment(QString meetingId, core::FormData::File file,
                                        ChatToken token);

 private:
  std::shared_ptr<core::ApiClient> client_;
};

extern const kit::Provider<std::shared_ptr<ChatRepository>> chatRepositoryProvider;

}  // namespace data

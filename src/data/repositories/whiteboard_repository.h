// A meeting's whiteboards. A board's document is the whiteboard's own business; it passes unread.
#pragma once

#include "data/repositories/replies.h"

namespace data {

struct WhiteboardSummary {
  std::int64_t id = 0;
  std::optional<QString> title;
  std::int64_t opCount = 0;
  std::optional<std::int64_t> sessionId;
  bool hasImage = false;
  std::optional<kit::Instant> createdAt;

  static WhiteboardSummary fromJson(const kit::Json& json);
  friend bool operator==(const WhiteboardSummary&, const WhiteboardSummary&) = default;
};

// The state of a board at its so-manieth operation.
struct WhiteboardSnapshot {
  QByteArray board;  // its document
  std::int64_t opCount = 0;
  QString title;
  QByteArray png;  // may be empty
};

class WhiteboardRepository {
 public:
  explicit WhiteboardRepository(std::shared_ptr<core::ApiClient> client)
      : client_(std::move(client)) {}

  kit::Task<QList<WhiteboardSummary>> listBoards(const QString& meetingId);
  // Empty when the board has no content yet.
  kit::Task<kit::Json> fetchLiveBoard(const QString& meetingId, const QString& boardUuid,
                                      const ChatToken& token);
  // What was saved of a board last, also when it is closed. None while the service does not list
  // it, which may be late.
  kit::Task<std::optional<kit::Json>> fetchSavedBoard(QString meetingId, QString boardUuid);
  kit::Task<> uploadSnapshot(const QString& meetingId, const QString& boardUuid,
                             const WhiteboardSnapshot& snapshot, const ChatToken& token);
  // `format` is "png" or "json".
  kit::Task<> downloadBoard(const QString& meetingId, std::int64_t whiteboardId,
                            const QString& format, std::shared_ptr<core::Transfer> to);
  // Its picture, to look at.
  kit::Task<QByteArray> fetchPicture(QString meetingId, std::int64_t whiteboardId);

 private:
  std::shared_ptr<core::ApiClient> client_;
};

extern const kit::Provider<std::shared_ptr<WhiteboardRepository>> whiteboardRepositoryProvider;

}  // namespace data

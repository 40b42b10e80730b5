// Video files that are played for everybody in a meeting.
#pragma once

#include "data/repositories/replies.h"

namespace data {

class SharedMediaRepository {
 public:
  explicit SharedMediaRepository(std::shared_ptr<core::ApiClient> client)
      : client_(std::move(client)) {}

  // Gives the "objectKey" under which the file is stored.
  kit::Task<kit::Json> uploadVideo(QString meetingId, core::FormData::File file, ChatToken token,
                                   std::shared_ptr<core::Transfer> transfer);
  kit::Task<std::optional<QString>> playbackUrl(const QString& meetingId, const QString& objectKey,
                                                const ChatToken& token);

 private:
  std::shared_ptr<core::ApiClient> client_;
};

extern const kit::Provider<std::shared_ptr<SharedMediaRepository>> sharedMediaRepositoryProvider;

}  // namespace data

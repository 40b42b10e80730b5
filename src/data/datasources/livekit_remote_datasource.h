// The service's door to a meeting's media room.
#pragma once

#include "data/datasources/replies.h"
#include "data/models/livekit_token.h"

namespace data {

class LiveKitRemoteDatasource {
 public:
  explicit LiveKitRemoteDatasource(std::shared_ptr<core::ApiClient> client)
      : client_(std::move(client)) {}

  kit::Task<LiveKitTokenResponse> generateToken(const QString& meetingId,
                                                const LiveKitTokenRequest& request,
                                                const ChatToken& chatToken);
  // Succeeds when the passcode is right.
  kit::Task<> verifyPasscode(const QString& meetingId, const QString& passcode);

 private:
  std::shared_ptr<core::ApiClient> client_;
};

extern const kit::Provider<std::shared_ptr<LiveKitRemoteDatasource>>
    liveKitRemoteDatasourceProvider;

}  // namespace data

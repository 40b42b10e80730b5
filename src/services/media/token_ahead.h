// The token for a join that is about to follow, fetched while the user is still on his way.
// It belongs to whoever is signed in, and ends with the session.
#pragma once

#include "data/repositories/livekit_repository.h"
#include "kit/state/basics.h"
#include "kit/tasks.h"

namespace services {

class TokenAhead : public std::enable_shared_from_this<TokenAhead> {
 public:
  using Token = data::LiveKitTokenResponse;

  TokenAhead(std::shared_ptr<data::LiveKitRepository> repository, std::shared_ptr<kit::Clock> clock)
      : repository_(std::move(repository)), clock_(std::move(clock)) {}

  // Never fails, and asks once at a time.
  kit::Task<> fetch(QString meetingId, data::RoomEntry entry);
  // One that was fetched for another purpose.
  void keep(QString meetingId, const data::RoomEntry& entry, Token token);
  // The token, when it is fresh and for this meeting and guest. It is forgotten in any case.
  std::optional<Token> take(const QString& meetingId, const data::RoomEntry& entry);
  void clear();

 private:
  struct Fetched {
    Token token;
    QString meetingId;
    std::optional<QString> guest;
    kit::Instant at;
  };

  std::shared_ptr<data::LiveKitRepository> repository_;
  std::shared_ptr<kit::Clock> clock_;
  std::optional<Fetched> fetched_;
  kit::Generation requests_;
  std::optional<kit::Generation::Token> running_;
};

extern const kit::Provider<std::shared_ptr<TokenAhead>> tokenAheadProvider;

}  // namespace services

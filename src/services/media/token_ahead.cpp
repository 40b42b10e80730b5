#include "services/media/token_ahead.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace services {
namespace {

constexpr auto tokenLife = 120s;

}  // namespace

kit::Task<> TokenAhead::fetch(QString meetingId, data::RoomEntry entry) {
  const auto kept = shared_from_this();
  if (running_ && running_->current()) co_return;
  const auto request = requests_.next();
  running_ = request;
  try {
    Token token = co_await repository_->generateToken(meetingId, entry);
    if (request.current()) keep(std::move(meetingId), entry, std::move(token));
  } catch (const std::exception&) {
    kit::logDebug(u"prewarm skipped: "_s + kit::currentErrorText());
  }
  if (request.current()) running_.reset();
}

void TokenAhead::keep(QString meetingId, const data::RoomEntry& entry, Token token) {
  fetched_ = {std::move(token), std::move(meetingId), entry.guestParticipantId,
              clock_->steadyNow()};
}

std::optional<TokenAhead::Token> TokenAhead::take(const QString& meetingId,
                                                  const data::RoomEntry& entry) {
  const auto taken = std::exchange(fetched_, std::nullopt);
  clear();
  if (!taken || taken->meetingId != meetingId || taken->guest != entry.guestParticipantId ||
      clock_->steadyNow() - taken->at > tokenLife)
    return std::nullopt;
  return taken->token;
}

void TokenAhead::clear() {
  requests_.next();  // an answer that is still on its way is too late
  fetched_.reset();
}

const kit::Provider<std::shared_ptr<TokenAhead>> tokenAheadProvider{
    "tokenAhead",
    [](kit::Ref ref) {
      return std::make_shared<TokenAhead>(ref.read(data::liveKitRepositoryProvider),
                                          ref.read(kit::clockProvider));
    },
    kit::Keep::session};

}  // namespace services

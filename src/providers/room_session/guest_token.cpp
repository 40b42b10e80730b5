#include "providers/room_session/guest_token.h"

#include "providers/room_session/meeting_channel.h"
#include "providers/room_session/room_notifier.h"
#include "storage/storage_service.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

constexpr auto betweenRenewals = 30s;  // around the token's end
constexpr auto longRefusal = 5min;     // before and after that it is asked as seldom

}  // namespace

void keepGuestToken(const kit::state::Reader& values, const QString& meetingId,
                    const std::optional<QString>& token) {
  if (token.value_or(QString()).isEmpty()) return;
  const auto storage = values.read(services::storageServiceProvider);
  kit::spawn(storage->saveGuestChatToken(meetingId, *token), u"[room] keeping the token"_s);
}

void GuestTokenRenewal::begin() {
  since_ = ref_.read(kit::clockProvider)->monotonic();
  next_ = since_ + betweenRenewals;
}

kit::Task<> GuestTokenRenewal::renew(JoinRequest request, kit::Generation::Token stay) {
  const auto kept = shared_from_this();
  const auto clock = ref_.read(kit::clockProvider);
  const auto old = ref_.read(roomNotifierProvider).chatToken();
  const auto now = clock->monotonic();
  // At half its time: a meeting that takes longer than planned gives no new one any more.
  if (now < next_ || !endsWithin(*clock, now - since_, old)) co_return;
  next_ = kit::Duration::max();
  const auto entry = co_await entryFor(ref_, request);
  if (!stay.current() || !entry.guestParticipantId) co_return;
  const auto repository = ref_.read(data::liveKitRepositoryProvider);
  std::optional<QString> renewed;
  try {
    renewed = (co_await repository->generateToken(request.meetingId, entry)).chatToken;
    if (renewed.value_or(QString()).isEmpty() || endsWithin(*clock, betweenRenewals, renewed))
      throw data::EntryRefusal({.reason = data::RoomEnd::Reason::refused},
                               u"There is no new one"_s);
  } catch (const data::EntryRefusal& refusal) {
    using enum data::RoomEnd::Reason;
    // A passcode may have changed, and wrong ones are counted. All else may soon be over.
    const auto why = refusal.end.reason;
    const bool isUrgent = endsWithin(*clock, longRefusal, old) &&
                          (why == noAnswer || !endsWithin(*clock, -longRefusal, old));
    if (stay.current() && why != passcodeNeeded && why != lockedOut)
      next_ = clock->monotonic() + (isUrgent ? betweenRenewals : longRefusal);
    throw;
  }
  if (!stay.current()) co_return;
  begin();
  ref_.read(services::liveKitServiceProvider)->renewChatToken(*renewed);
  keepGuestToken(ref_, request.meetingId, renewed);
  ref_.holder(roomNotifierProvider)->refreshTrackState();
  co_await openMeetingChannel(ref_, request.meetingId);
}

}  // namespace providers

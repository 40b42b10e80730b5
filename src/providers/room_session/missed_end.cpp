#include "providers/room_session/missed_end.h"

#include <algorithm>

#include "data/repositories/meeting_repository.h"

namespace providers {
namespace {

constexpr std::int64_t pageSize = 200;

}  // namespace

SessionNews sessionNewsIn(const data::ChatMessageModel& message) {
  if (!message.isSystem()) return SessionNews::none;
  if (message.eventType == u"MEETING_STARTED") return SessionNews::start;
  return message.eventType == u"MEETING_ENDED" ? SessionNews::end : SessionNews::none;
}

void SessionSign::read(const data::ChatMessageModel& message) {
  if (!message.id) return;
  const auto news = sessionNewsIn(message);
  // Behind a start it is the late end of an earlier session.
  if (news == SessionNews::end) *this = {*message.id, hasBegun};
  if (news == SessionNews::start && !hasBegun) *this = {*message.id, true};
}

const kit::Family<kit::Cell<std::optional<SessionSign>>, QString> ownSessionProvider{
    "ownSession", std::nullopt, kit::Keep::session};

kit::Task<bool> isIdle(std::shared_ptr<data::MeetingRepository> meetings, QString meetingId) {
  try {
    const auto meeting = co_await meetings->getMeetingById(meetingId);
    co_return data::MeetingModel::fromResponse(meeting).status != data::MeetingStatus::started;
  } catch (const std::exception&) {
    co_return false;
  }
}

kit::Task<bool> hasEnded(kit::Ref values, SessionSign session, QString meetingId,
                         data::ChatToken token, kit::Instant from) {
  const auto chats = values.read(data::chatRepositoryProvider);
  const auto meetings = values.read(data::meetingRepositoryProvider);
  const auto isKnown = [&](const auto& message) { return message.id == session.messageId; };
  const auto newest = co_await chats->getHistory(meetingId, token, pageSize);
  bool beginsAnew = false;
  for (const auto& message : newest.messages) {
    if (message.id.value_or(0) <= session.messageId) continue;
    if (message.sentAt.value_or(from).isBefore(from)) continue;
    const auto news = sessionNewsIn(message);
    if (news == SessionNews::end) co_return true;
    beginsAnew |= news == SessionNews::start;
  }
  if (!session.hasBegun || std::ranges::any_of(newest.messages, isKnown)) co_return false;
  // Many services show only the session that is on, and nothing between two.
  if (!beginsAnew) co_return co_await isIdle(meetings, meetingId);
  // A start may also be told twice.
  const auto since = std::max<std::int64_t>(1, session.messageId - 1);
  const auto next = co_await chats->getHistory(meetingId, token, 1, since);
  co_return std::ranges::none_of(next.messages, isKnown);
}

}  // namespace providers

#include "providers/chat/chat_pages.h"

#include <algorithm>
#include <limits>
#include <map>

#include "core/errors/api_exception.h"
#include "data/repositories/meeting_repository.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/room_session/missed_end.h"

namespace providers {

std::int64_t newestIn(const QList<data::ChatMessageModel>& messages) {
  std::int64_t newest = 0;
  for (const auto& message : messages) newest = std::max(newest, message.id.value_or(0));
  return newest;
}

std::int64_t oldestIn(const QList<data::ChatMessageModel>& messages) {
  auto oldest = std::numeric_limits<std::int64_t>::max();
  for (const auto& message : messages)
    if (message.id > 0) oldest = std::min(oldest, *message.id);
  return oldest;
}

ChatPages::ChatPages(kit::Ref ref, QString meetingId)
    : ref_(std::move(ref)),
      clock_(ref_.read(kit::clockProvider)),
      meetingId_(std::move(meetingId)) {}

kit::Task<ChatPages::Page> ChatPages::get(std::int64_t limit, std::optional<std::int64_t> since) {
  const auto session = session_.current();
  const QString token = ref_.read(sessionChatTokenProvider);  // also of who has lost the room
  const auto repository = ref_.read(data::chatRepositoryProvider);
  auto page = co_await repository->getHistory(meetingId_, token, limit, since);
  lastPage_ = clock_->monotonic();
  if (!ref_.alive() || !session.current()) throw std::runtime_error("the chat has ended");
  const bool isFirst = !std::exchange(isBegun_, true);
  const auto end = leaveOutEarlier(page.messages);
  // Before the host comes there is no start yet. But an earlier session may also be closed late, in
  // the middle of this one.
  const auto meetings = ref_.read(data::meetingRepositoryProvider);
  if (isFirst && end > 0 && co_await isIdle(meetings, meetingId_)) {
    if (!ref_.alive() || !session.current()) throw std::runtime_error("the chat has ended");
    start_ = end;
    leaveOutEarlier(page.messages);
  }
  co_return page;
}

std::int64_t ChatPages::leaveOutEarlier(QList<data::ChatMessageModel>& messages) {
  std::map<std::int64_t, SessionNews> news;
  for (const auto& message : messages)
    if (const auto what = sessionNewsIn(message); message.id && what != SessionNews::none)
      news[*message.id] = what;
  std::int64_t end = 0;
  for (const auto& [id, what] : news) {
    if (end > 0 && what == SessionNews::start) start_ = std::max(start_, end);
    end = what == SessionNews::end ? id : 0;
  }
  messages.removeIf([this](const auto& message) { return message.id && *message.id < start_; });
  return end;
}

// Some services refuse 0, or take it for none.
kit::Task<ChatPages::Page> ChatPages::after(std::int64_t messageId, std::int64_t limit) {
  return get(limit, std::max<std::int64_t>(1, messageId));
}

kit::Task<ChatPages::Page> ChatPages::allBefore(std::int64_t messageId) {
  for (auto since = std::max({std::int64_t{1}, start_ - 1, newestIn(beginning_)});
       since < messageId;) {
    const auto page = co_await after(since);
    if (newestIn(page.messages) <= since) break;
    since = newestIn(page.messages);
    beginning_ += page.messages;
  }
  // Nothing else brings a first message with the id 1.
  Page all;
  try {
    all = co_await get(1, 0);
  } catch (const core::ApiException& refusal) {
    if (!refusal.statusCode || refusal.statusCode == 429) throw;
  }
  all.messages += std::exchange(beginning_, {});
  leaveOutEarlier(all.messages);
  // The newest first: so each one finds its place at once.
  std::ranges::reverse(all.messages);
  co_return all;
}

void ChatPages::update(std::int64_t id, const std::function<void(data::ChatMessageModel&)>& apply) {
  for (auto& message : beginning_)
    if (message.id == id) apply(message);
}

void ChatPages::startAnew() {
  session_.next();
  beginning_.clear();
  isBegun_ = false;
  start_ = 0;
}

}  // namespace providers

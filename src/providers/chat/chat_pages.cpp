#include "providers/chat/chat_pages.h"

#include <algorithm>
#include <limits>

#include "core/errors/api_exception.h"
#include "providers/room_session/room_notifier.h"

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
  const auto token = ref_.read(roomNotifierProvider).chatToken();
  const auto repository = ref_.read(data::chatRepositoryProvider);
  auto page = co_await repository->getHistory(meetingId_, token, limit, since);
  lastPage_ = clock_->monotonic();
  if (!ref_.alive() || !session.current()) throw std::runtime_error("the chat has ended");
  co_return page;
}

// Some services refuse 0, or take it for none.
kit::Task<ChatPages::Page> ChatPages::after(std::int64_t messageId, std::int64_t limit) {
  return get(limit, std::max<std::int64_t>(1, messageId));
}

kit::Task<ChatPages::Page> ChatPages::allBefore(std::int64_t messageId) {
  for (auto since = std::max<std::int64_t>(1, newestIn(beginning_)); since < messageId;) {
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
}

}  // namespace providers

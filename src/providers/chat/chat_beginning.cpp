#include "providers/chat/chat_beginning.h"

#include <algorithm>

#include "core/errors/api_exception.h"

namespace providers {

std::int64_t newestIn(const data::ChatHistoryResult& history) {
  std::int64_t newest = 0;
  for (const auto& message : history.messages) newest = std::max(newest, message.id.value_or(0));
  return newest;
}

kit::Task<ChatBeginning::Page> ChatBeginning::readUntil(std::int64_t messageId, Ask ask) {
  for (auto since = std::max<std::int64_t>(1, newestIn(read_)); since < messageId;) {
    const auto page = co_await ask(largestPage, since);
    if (newestIn(page) <= since) break;
    since = newestIn(page);
    read_.messages += page.messages;
  }
  // The first message may have the id 1, but some services refuse 0, or take it for none.
  Page first;
  try {
    first = co_await ask(1, 0);
  } catch (const core::ApiException& refusal) {
    if (!refusal.statusCode || refusal.statusCode == 429) throw;
  }
  first.messages += std::exchange(read_, {}).messages;
  std::ranges::reverse(first.messages);
  co_return first;
}

void ChatBeginning::update(std::int64_t id,
                           const std::function<void(data::ChatMessageModel&)>& apply) {
  for (auto& message : read_.messages)
    if (message.id == id) apply(message);
}

}  // namespace providers

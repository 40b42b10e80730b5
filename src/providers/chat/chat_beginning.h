// A chat read from its first message on: the service tells no other way what was said long ago. It
// can be shown once it reaches what is known. Until then it stays here, and after a failure the
// next attempt goes on from there.
#pragma once

#include <functional>

#include "data/repositories/chat_repository.h"

namespace providers {

class ChatBeginning {
 public:
  using Page = data::ChatHistoryResult;
  // What follows a message, at most so many.
  using Ask = std::function<kit::Task<Page>(std::int64_t limit, std::int64_t since)>;

  bool isEmpty() const { return read_.messages.isEmpty(); }
  // Gives away all up to this message, the newest first: so each one finds its place at once.
  kit::Task<Page> readUntil(std::int64_t messageId, Ask ask);
  // What waits here changes like everything else.
  void update(std::int64_t id, const std::function<void(data::ChatMessageModel&)>& apply);

 private:
  Page read_;
};

constexpr std::int64_t largestPage = 500;
// 0 without any.
std::int64_t newestIn(const data::ChatHistoryResult& history);

}  // namespace providers

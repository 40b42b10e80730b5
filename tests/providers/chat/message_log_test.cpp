// Long lists of messages: cheap copies that still are values.
#include <random>

#include "providers/chat/message_log.h"
#include "testing/testing.h"

using namespace providers;

namespace {

MessageLog::Message message(std::int64_t id) {
  return std::make_shared<const data::ChatMessageModel>(data::ChatMessageModel{.id = id});
}

QList<std::int64_t> idsOf(const MessageLog& log) {
  QList<std::int64_t> ids;
  log.forEach([&](const auto& one) { ids += *one->id; });
  return ids;
}

// Follows a log by its changes alone.
void apply(QList<std::int64_t>& copy, const MessageLog& before, const MessageLog& after) {
  const auto change = MessageLog::between(before, after);
  copy.remove(change.first, change.removed);
  for (qsizetype i = 0; i < change.added; ++i)
    copy.insert(change.first + i, *after.at(change.first + i)->id);
}

TEST(MessageLog, IsTheSameAsAPlainList) {
  std::mt19937 random(7);
  const auto below = [&](qsizetype limit) {
    return std::uniform_int_distribution<qsizetype>(0, limit - 1)(random);
  };
  MessageLog log;
  QList<std::int64_t> plain, follower;
  for (int id = 1; id <= 3000; ++id) {
    const MessageLog before = log;
    const auto ids = plain;
    const auto action = below(10);
    if (action < 6 || plain.isEmpty()) {
      log.append(message(id));
      plain.append(id);
    } else if (action < 8) {
      const auto at = below(plain.size() + 1);
      log.insert(at, message(id));
      plain.insert(at, id);
    } else if (action < 9) {
      const auto at = below(plain.size());
      log.replace(at, message(id));
      plain[at] = id;
    } else {
      const auto at = below(plain.size());
      log.remove(at);
      plain.removeAt(at);
    }
    apply(follower, before, log);
    ASSERT_EQ(follower, plain);
    ASSERT_EQ(idsOf(before), ids);
    ASSERT_FALSE(log == before);
  }
  EXPECT_EQ(log.size(), plain.size());
  for (qsizetype i = 0; i < plain.size(); i += 37) EXPECT_EQ(log.at(i)->id, plain[i]);
  EXPECT_EQ(log.findLast([](const auto&) { return false; }), -1);
  EXPECT_EQ(log.findLast([&](const auto& one) { return one.id == plain[5]; }), 5);
}

}  // namespace

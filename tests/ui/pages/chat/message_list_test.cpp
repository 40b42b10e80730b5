// The list on screen follows the chat by its changes alone.
#include "message_list_model.h"

#include <QAbstractItemModelTester>

#include "conversation.h"
#include "providers/chat/merger.h"
#include "testing/testing.h"

using namespace ui;
using namespace Qt::StringLiterals;
using data::ChatMessageModel;
using providers::ChatState;

namespace {

ChatMessageModel at(std::int64_t id, const QString& from, kit::Instant time,
                    const std::optional<QString>& to = {}) {
  return {.id = id,
          .senderChatId = from,
          .senderName = from,
          .recipientChatId = to,
          .content = QString::number(id),
          .sentAt = time};
}

class MessageListTest : public testing::Test {
 protected:
  MessageListTest() { merger.setIdentity(chat, u"me"_s); }
  void add(ChatMessageModel message) { merger.merge(chat, std::move(message)); }
  void show() { list.show(chat, filter); }
  QStringList texts() const {
    QStringList texts;
    for (int row = list.count() - 1; row >= 0; --row)
      texts += list.data(list.index(row), MessageListModel::Body).toString();
    return texts;
  }
  // For each message, the oldest first: a day line "=", a group's start "+".
  QString shape() const {
    QString shape;
    for (int row = list.count() - 1; row >= 0; --row) {
      const auto is = [&](int role) { return list.data(list.index(row), role); };
      shape += is(MessageListModel::Day).toString().isEmpty() ? u""_s : u"="_s;
      shape += is(MessageListModel::OpensGroup).toBool() ? u'+' : u'.';
    }
    return shape;
  }

  providers::Merger merger;
  ChatState chat;
  MessageFilter filter;
  MessageListModel list;
  QAbstractItemModelTester tester{&list, QAbstractItemModelTester::FailureReportingMode::Fatal};
};

TEST_F(MessageListTest, GroupsWhatOnePersonWritesInAMinute) {
  const auto noon = kit::Instant::local(2026, 1, 5, 12);
  using namespace std::chrono_literals;
  add(at(1, u"a"_s, noon));
  add(at(2, u"a"_s, noon + 10s));
  add(at(3, u"a"_s, noon + 59s));
  add(at(4, u"a"_s, noon + 60s));
  add(at(5, u"b"_s, noon + 61s));
  auto event = at(6, u"b"_s, noon + 62s);
  event.messageType = u"SYSTEM"_s;
  event.eventType = u"RECORDING_STARTED"_s;
  add(event);
  add(at(7, u"b"_s, noon + 63s));
  add(at(8, u"b"_s, noon + 24h));
  show();
  EXPECT_EQ(shape(), u"=+..++.+=+"_s);
}

TEST_F(MessageListTest, TodayBecomesYesterdayAtMidnight) {
  const auto evening = kit::Instant::local(2026, 1, 5, 23, 59);
  const auto day = [&] { return list.data(list.index(0), MessageListModel::Day).toString(); };
  list.setToday(QDate(2026, 1, 5));
  add(at(1, u"a"_s, evening));
  show();
  EXPECT_EQ(day(), u"Today"_s);
  list.setToday(QDate(2026, 1, 6));
  EXPECT_EQ(day(), u"Yesterday"_s);
}

TEST_F(MessageListTest, AMessageFullOfFilesShowsSomeOfThem) {
  auto message = at(1, u"a"_s, kit::Instant::local(2026, 1, 5, 12));
  message.attachments.resize(3000);
  add(message);
  show();
  EXPECT_LT(list.data(list.index(0), MessageListModel::Attachments).toList().size(), 500);
}

TEST_F(MessageListTest, KeepsTheRowsThatStay) {
  const auto noon = kit::Instant::local(2026, 1, 5, 12);
  for (const int id : {500, 501}) add(at(id, u"a"_s, noon));
  show();
  int resets = 0, removed = 0;
  QObject::connect(&list, &MessageListModel::modelReset, [&] { ++resets; });
  QObject::connect(&list, &MessageListModel::rowsRemoved, [&] { ++removed; });

  ChatMessageModel echo = at(0, u"me"_s, noon);
  echo.id.reset();
  echo.localEcho = true;
  echo.clientMessageId = u"c"_s;
  add(echo);
  show();
  add(at(502, u"a"_s, noon));
  show();
  echo.id = 503;
  echo.localEcho = false;
  echo.content = u"mine"_s;
  // Older ones and the service's copy in one change.
  for (int id = 1; id <= 300; ++id) add(at(id, u"a"_s, noon));
  add(echo);
  show();
  EXPECT_EQ(texts().size(), 304);
  EXPECT_EQ(texts().first(), u"1"_s);
  EXPECT_EQ(texts().last(), u"mine"_s);
  EXPECT_EQ(resets, 0);
  EXPECT_EQ(removed, 0);
}

TEST_F(MessageListTest, ShowsOneConversation) {
  const auto noon = kit::Instant::local(2026, 1, 5, 12);
  add(at(1, u"a"_s, noon));
  add(at(2, u"a"_s, noon, u"me"_s));
  add(at(3, u"me"_s, noon, u"b"_s));
  auto left = at(4, u"a"_s, noon);
  left.messageType = u"SYSTEM"_s;
  left.eventType = u"PARTICIPANT_LEFT"_s;
  add(left);
  show();
  EXPECT_EQ(texts(), QStringList{u"1"_s});
  filter.events = true;
  show();
  EXPECT_EQ(texts(), (QStringList{u"1"_s, u"a left"_s}));
  filter.peer = u"a"_s;
  show();
  EXPECT_EQ(texts(), QStringList{u"2"_s});
  merger.update(chat, 3, [](auto& message) { message.bookmarked = true; });
  filter.bookmarksOnly = true;
  show();
  EXPECT_EQ(texts(), QStringList{u"3"_s});
  merger.update(chat, 3, [](auto& message) { message.bookmarked = false; });
  show();
  EXPECT_EQ(texts(), QStringList());
}

TEST_F(MessageListTest, CountsWhoHasReadIt) {
  const auto noon = kit::Instant::local(2026, 1, 5, 12);
  add(at(8, u"me"_s, noon));
  add(at(9, u"me"_s, noon, u"b"_s));
  for (const auto& [who, until] : {std::pair(u"a"_s, 8), {u"b"_s, 9}, {u"c"_s, 7}, {u"me"_s, 9}})
    merger.applyReader(chat, {who, std::nullopt, until});
  show();
  EXPECT_EQ(list.data(list.index(0), MessageListModel::SeenCount), 2);
  filter.peer = u"b"_s;
  show();
  EXPECT_EQ(list.data(list.index(0), MessageListModel::SeenCount), 1);
}

}  // namespace

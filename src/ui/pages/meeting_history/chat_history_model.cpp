#include "chat_history_model.h"

#include <QClipboard>
#include <QGuiApplication>

#include "chat_export.h"
#include "kit/state/today.h"
#include "providers/account/auth_notifier.h"
#include "providers/chat/chat_history.h"
#include "providers/chat/mentions.h"
#include "providers/chat/merger.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

std::optional<std::int64_t> numberOf(const QVariant& value) {
  bool isNumber = false;
  const auto number = value.toLongLong(&isNumber);
  return isNumber ? std::optional<std::int64_t>(number) : std::nullopt;
}

}  // namespace

void ChatHistoryModel::start() {
  follow(kit::todayProvider, [this](const auto& today) { messages_.setToday(today.day); });
  const auto filling = [this](const providers::ChatMessages& all) { fill(all); };
  if (const auto session = numberOf(sessionId_))
    showList(providers::meetingSessionChatProvider(meetingId_, *session), filling);
  else
    showList(providers::meetingChatHistoryProvider(meetingId_), filling);
}

QString ChatHistoryModel::myChatId() const {
  const auto user = container().read(providers::authNotifierProvider).user();
  return user ? u"u:"_s + user->id : QString();
}

void ChatHistoryModel::fill(const QList<data::ChatMessageModel>& all) {
  const auto room = numberOf(breakoutRoomId_);
  providers::ChatState chat;
  chat.myChatId = myChatId();
  providers::Merger merger;
  for (const auto& message : all)
    if (message.breakoutRoomId == room) merger.merge(chat, message);
  messages_.show(chat, {.everyPeer = true});
}

QString ChatHistoryModel::textOf(const QString& key) const {
  const auto message = messages_.find(key);
  return message && !message->deleted && !message->isSystem() ? message->content : QString();
}

void ChatHistoryModel::copy(const QString& key) {
  QGuiApplication::clipboard()->setText(providers::mentionsToDisplay(textOf(key)));
}

void ChatHistoryModel::exportChat() {
  export_.run(
      [this] {
        return exportStoredChat(container(), {meetingId_, numberOf(sessionId_), title_});
      },
      u"[history] exporting a chat"_s);
}

}  // namespace ui

#include "providers/chat/chat_state.h"

#include <numeric>

using namespace Qt::StringLiterals;

namespace providers {
namespace {

template <typename Fits>
QList<MessageLog::Message> select(const MessageLog& log, Fits fits) {
  QList<MessageLog::Message> selected;
  log.forEach([&](const auto& message) {
    if (fits(*message)) selected += message;
  });
  return selected;
}

}  // namespace

int ChatState::unreadCount() const {
  return std::accumulate(unreadByPeer.begin(), unreadByPeer.end(), groupUnread);
}

int ChatState::unreadFor(const std::optional<QString>& peer) const {
  return peer ? unreadByPeer.value(*peer) : groupUnread;
}

std::optional<QString> ChatState::peerOf(const data::ChatMessageModel& message) const {
  return message.peerChatId(myChatId.value_or(QString()));
}

ChatState::Message ChatState::find(std::int64_t messageId) const {
  const auto at = messages.findLast([&](const auto& one) { return one.id == messageId; });
  return at < 0 ? nullptr : messages.at(at);
}

QList<ChatState::Message> ChatState::conversation(const std::optional<QString>& peer) const {
  return select(messages, [&](const auto& message) { return peerOf(message) == peer; });
}

QList<ChatState::Message> ChatState::bookmarked() const {
  return select(messages,
                [](const auto& message) { return message.bookmarked && !message.deleted; });
}

bool shouldCountUnread(const Arrival& arrival) {
  if (arrival.mine || arrival.isSystem) return false;
  return !arrival.panelOpen || arrival.shownPeer != arrival.messagePeer;
}

std::optional<QString> peerWithNewUnread(const QMap<QString, int>& before,
                                         const QMap<QString, int>& after) {
  for (auto peer = after.cbegin(); peer != after.cend(); ++peer)
    if (peer.value() > before.value(peer.key())) return peer.key();
  return std::nullopt;
}

}  // namespace providers

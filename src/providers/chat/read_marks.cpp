#include "providers/chat/read_marks.h"

#include <algorithm>
#include <limits>

namespace providers {
namespace {

bool concerns(const ChatState& chat, const data::ChatMessageModel& message) {
  return message.senderChatId != chat.myChatId && !message.isSystem() && !message.deleted;
}

}  // namespace

void ReadMarks::show(ChatState& chat, bool open, const std::optional<QString>& peer) {
  noteShown(chat);
  open_ = open;
  peer_ = peer;
  noteShown(chat);
}

void ReadMarks::noteShown(ChatState& chat) {
  if (!open_) return;
  shown_[peer_.value_or(QString())] = chat.newestId;
  if (peer_)
    chat.unreadByPeer.remove(*peer_);
  else
    chat.groupUnread = 0;
}

std::int64_t ReadMarks::readUntil(const ChatState& chat, const std::optional<QString>& peer) const {
  const auto mine = chat.readers.constFind(chat.myChatId.value_or(QString()));
  const auto before = mine != chat.readers.cend() ? mine->lastReadMessageId
                      : peer                      ? 0
                                                  : found_.value_or(0);
  return std::max(before, shown_.value(peer.value_or(QString())));
}

void ReadMarks::count(ChatState& chat, const data::ChatMessageModel& message, int by) const {
  const auto peer = chat.peerOf(message);
  const bool counts = shouldCountUnread({.shownPeer = peer_,
                                         .messagePeer = peer,
                                         .mine = message.senderChatId == chat.myChatId,
                                         .isSystem = message.isSystem(),
                                         .panelOpen = open_});
  const auto id = message.id.value_or(std::numeric_limits<std::int64_t>::max());
  if (!counts || message.deleted || id <= readUntil(chat, peer)) return;
  const int unread = std::max(0, chat.unreadFor(peer) + by);
  if (!peer)
    chat.groupUnread = unread;
  else if (unread > 0)
    chat.unreadByPeer[*peer] = unread;
  else
    chat.unreadByPeer.remove(*peer);
}

void ReadMarks::countAnew(ChatState& chat) const {
  chat.groupUnread = 0;
  chat.unreadByPeer.clear();
  chat.messages.forEach([&](const ChatState::Message& message) { count(chat, *message); });
}

void ReadMarks::startAnew(ChatState& chat) {
  chat.unreadByPeer.clear();
  shown_.clear();
  seen_.clear();
  found_.reset();
}

std::int64_t ReadMarks::seeEnd(const ChatState& chat, std::int64_t known) {
  seen_[peer_.value_or(QString())] = chat.newestId;
  auto last = chat.newestId;
  chat.messages.findLast([&](const data::ChatMessageModel& message) {
    if (!message.id) return false;
    const QString conversation = chat.peerOf(message).value_or(QString());
    if (concerns(chat, message) && *message.id > seen_.value(conversation)) last = *message.id - 1;
    return *message.id <= known + 1;
  });
  return last;
}

}  // namespace providers

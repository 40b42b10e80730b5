// What of the chat has been read. A conversation that is on screen has no unread messages; its end
// on screen is also told to the service, which keeps one mark for all conversations.
#pragma once

#include "providers/chat/chat_state.h"

namespace providers {

class ReadMarks {
 public:
  // Which conversation is on screen, if any is.
  void show(ChatState& chat, bool open, const std::optional<QString>& peer);
  bool isOpen() const { return open_; }
  const std::optional<QString>& shownPeer() const { return peer_; }

  // A message is one more to read, or one less.
  void count(ChatState& chat, const data::ChatMessageModel& message, int by = 1) const;
  void countAnew(ChatState& chat) const;

  // Who comes for the first time has missed nothing that was said to everybody before.
  void found(std::int64_t newestId) {
    if (!found_) found_ = newestId;
  }
  // Another session of the meeting. Conversations with one person ended with the one before: what
  // was unread there cannot be opened any more.
  void startAnew(ChatState& chat);

  // The conversation on screen shows its end: up to which message all conversations are read.
  std::int64_t seeEnd(const ChatState& chat, std::int64_t known);

 private:
  using Marks = QHash<QString, std::int64_t>;  // by the other person; everybody has no name
  void noteShown(ChatState& chat);
  std::int64_t readUntil(const ChatState& chat, const std::optional<QString>& peer) const;

  bool open_ = false;
  std::optional<QString> peer_;
  Marks shown_;
  Marks seen_;
  std::optional<std::int64_t> found_;
};

}  // namespace providers

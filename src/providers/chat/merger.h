// How messages find their place among those that are known, each one once: live ones, those of the
// history, and the service's copies of what was written here.
#pragma once

#include <functional>

#include <QSet>

#include "providers/chat/chat_state.h"

namespace providers {

class Merger {
 public:
  using Message = data::ChatMessageModel;

  // Puts the message in the place of its local echo or where the service's order says. False when
  // it was known, or an echo of it was.
  bool merge(ChatState& state, Message message);
  // Changes a known message; false when there is none.
  bool update(ChatState& state, std::int64_t id, const std::function<void(Message&)>& apply);
  // The message need not be here: answers to it are, or will come, and the service leaves in them
  // what it said.
  void noteDeleted(ChatState& state, std::int64_t id);
  // The messages that are answered here and are not here themselves, the oldest first.
  QList<std::int64_t> quotedElsewhere() const;

  // The same for what is still being sent, by its client id.
  static void updateEcho(ChatState& state, const QString& clientMessageId,
                         const std::function<void(Message&)>& apply);
  static void removeEcho(ChatState& state, const QString& clientMessageId);

  // Forgets what the service had; what is still being sent stays.
  void startAnew(ChatState& state);

  static void applyReader(ChatState& state, const data::ChatReader& reader);
  static void setIdentity(ChatState& state, const QString& chatId);

 private:
  static QString originOf(const Message& message);
  bool replaceEcho(ChatState& state, const Message& message) const;
  void hideDeleted(Message& message) const;

  QSet<std::int64_t> ids_;
  QSet<QString> origins_;
  QSet<std::int64_t> deleted_;
  QSet<std::int64_t> quoted_;  // with their text
};

}  // namespace providers

// What is known of one meeting's chat: the conversation of everybody and the direct ones.
#pragma once

#include <QHash>
#include <QMap>

#include "kit/clock.h"
#include "kit/state/news.h"
#include "providers/chat/message_log.h"

namespace providers {

// One of the files that go out with a message.
struct ChatUpload {
  enum State { underWay, done, failed };

  QString name;
  QString preview;  // the address of a small picture, for images
  State state = underWay;

  friend bool operator==(const ChatUpload&, const ChatUpload&) = default;
};

// A message that waits for its files.
struct ChatUploads {
  int number = 0;
  std::optional<QString> recipientChatId;
  QString text;
  MessageLog::Message replyTo;
  QList<ChatUpload> files;

  friend bool operator==(const ChatUploads&, const ChatUploads&) = default;
};

// What the service did not take.
struct ChatLoss {
  QStringList files;
  QStringList tooLargeFiles;
  QString change;  // of a message

  friend bool operator==(const ChatLoss&, const ChatLoss&) = default;
};

struct ChatState {
  using Message = MessageLog::Message;

  // Of all conversations, as the service ordered them; what is still being sent comes last.
  MessageLog messages;
  bool loading = false;
  bool loadFailed = false;  // and there is nothing to show
  // Whether the service may have messages before the first one here.
  bool hasOlder = false;
  bool loadingOlder = false;
  int groupUnread = 0;
  QMap<QString, int> unreadByPeer;  // only those above zero
  // When the last of each came while he was here.
  QMap<QString, kit::Duration> calledAt;
  std::optional<QString> myChatId;
  QMap<QString, data::ChatReader> readers;

  QList<ChatUploads> uploads;
  kit::News<ChatLoss> lost;

  // The highest id that the service gave, 0 when there is none.
  std::int64_t newestId = 0;

  // Kept up with the messages, so that reading them costs nothing.
  struct Speaker {
    QString name;
    std::int64_t messageId = 0;
    friend bool operator==(const Speaker&, const Speaker&) = default;
  };
  QHash<QString, Speaker> speakers;
  QStringList directPeers;  // the latest conversation first
  QList<Message> pinned;    // the latest pin first

  int unreadCount() const;
  // A conversation is named by the other person's chat id; none is the one of everybody.
  int unreadFor(const std::optional<QString>& peer) const;
  // Which conversation a message belongs to.
  std::optional<QString> peerOf(const data::ChatMessageModel& message) const;
  // Null when it is not known.
  Message find(std::int64_t messageId) const;
  QList<Message> conversation(const std::optional<QString>& peer) const;
  QList<Message> bookmarked() const;

  friend bool operator==(const ChatState&, const ChatState&) = default;
};

// Whether a message that arrives is one more to read.
struct Arrival {
  std::optional<QString> shownPeer;    // the conversation on screen
  std::optional<QString> messagePeer;  // the one it belongs to
  bool mine = false;
  bool isSystem = false;
  bool panelOpen = false;
};
bool shouldCountUnread(const Arrival& arrival);

// The first whose count grew.
std::optional<QString> peerWithNewUnread(const QMap<QString, int>& before,
                                         const QMap<QString, int>& after);

}  // namespace providers

// One meeting's chat: follows what the service tells (chat_follower.h), and brings out what is
// written here.
//
// What is sent shows at once as a local echo. It stays in the outbox until the service's copy
// arrives, goes out again under the same id when the line was lost meanwhile, and is marked as not
// sent when the service stays silent on a line that works. Corrections and deletions go the same
// way. What cannot be sent any more goes back to the drafts.
#pragma once

#include "providers/chat/attachment_upload.h"
#include "providers/chat/chat_follower.h"
#include "providers/chat/outbox.h"

namespace providers {

struct OutgoingMessage {
  QString text;
  std::optional<QString> recipientChatId;  // none: to everybody
  ChatState::Message replyTo;
  QString contentType = QStringLiteral("TEXT");
  QList<data::ChatAttachmentDraft> attachments;
};

class ChatNotifier : public ChatFollower {
 public:
  using ChatFollower::ChatFollower;

  // What to tell who may not write to these people now; empty for who may. What he tries to send or
  // to change nevertheless stays here.
  QString whyNotTo(const std::optional<QString>& peer) const;

  void send(OutgoingMessage message);
  // All in this message, behind others for the same people that wait for their files.
  kit::Task<> sendFiles(QList<OutgoingFile> files, OutgoingMessage message);
  // For messages that were not sent, by their client id.
  void sendAgain(const QString& clientMessageId);
  void discard(const QString& clientMessageId);
  // For who leaves the meeting: what still waits goes out now, and what cannot is given up.
  void leave();

  // What it says once all corrections have arrived: the next one begins with that.
  QString correctedText(const ChatState::Message& message) const;
  // The change shows when the service tells it.
  void editMessage(std::int64_t messageId, const QString& text);
  void deleteMessage(std::int64_t messageId);

 private:
  ChatState build() override;
  void holdBack() override;
  void sendWaiting() override;
  void settle(const Message& message) override;
  bool settleChange(const Message& now, bool live) override;

  kit::Task<> uploadAll(int number, QList<OutgoingFile> files, OutgoingMessage message);
  bool isUploading(int number) const;
  Message echoOf(const OutgoingMessage& message, const QString& clientMessageId) const;
  void changeMessage(std::int64_t messageId, QStringView action, const QString& text = {});
  // These give up what cannot be sent. Its text waits where it was written.
  void giveBack(const std::optional<QString>& peer, const QString& text,
                const ChatState::Message& replyTo);
  QStringList giveBackEcho(const QString& clientMessageId);  // answers with its files
  QString giveBackChange(std::int64_t messageId);            // with the text, empty for a deletion
  void tellLoss(const ChatLoss& loss);
  kit::Task<> findUnanswered(QString id);
  void markEcho(const QString& clientMessageId, bool notSent);

  std::optional<Outbox> outbox_;
  int lastUpload_ = 0;
  QHash<QString, kit::SerialQueue> uploads_;  // by whom they are for
};

// By the meeting's id.
extern const kit::Family<kit::NotifierProvider<ChatNotifier>, QString> chatNotifierProvider;

// Switches of the chat panel, for all meetings.
extern const kit::Cell<bool> chatShowJoinLeaveEventsProvider;
extern const kit::Cell<bool> chatShowBookmarksOnlyProvider;

}  // namespace providers

// One meeting's chat: follows what the service tells, catches up after every drop of the line, and
// brings out what is written here.
//
// What is sent shows at once as a local echo. It stays in the outbox until the service's copy
// arrives, goes out again under the same id when the line was lost meanwhile, and is marked as not
// sent when the service stays silent on a line that works. Corrections and deletions go the same
// way. What cannot be sent any more goes back to the drafts.
#pragma once

#include "kit/state/notifier.h"
#include "kit/tasks.h"
#include "providers/chat/attachment_upload.h"
#include "providers/chat/chat_beginning.h"
#include "providers/chat/merger.h"
#include "providers/chat/outbox.h"
#include "providers/chat/read_marks.h"
#include "services/realtime/stomp_frame.h"

namespace services {
class WebSocketService;
}

namespace providers {

struct OutgoingMessage {
  QString text;
  std::optional<QString> recipientChatId;  // none: to everybody
  ChatState::Message replyTo;
  QString contentType = QStringLiteral("TEXT");
  QList<data::ChatAttachmentDraft> attachments;
};

class ChatNotifier : public kit::Notifier<ChatState> {
 public:
  explicit ChatNotifier(QString meetingId);
  ~ChatNotifier() override;

  // What is on screen: its messages are not unread.
  void setPanelOpen(bool open);
  void setActiveConversation(const std::optional<QString>& peer);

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
  void markRead(std::int64_t messageId);
  // The conversation on screen shows its end. The service keeps one mark for all conversations: it
  // stays below the first message that was not opened yet.
  void markSeen();

  // These throw what the service refuses.
  kit::Task<> togglePin(std::int64_t messageId, bool pinned);
  kit::Task<> toggleBookmark(std::int64_t messageId, bool bookmarked);

  // Reads the history again, as it does by itself after a while.
  void reload();
  // Brings messages from before the first one, as long as there may be some. False when it brings
  // none, or cannot now.
  kit::Task<bool> loadOlder();
  // Brings all that the service has. False when a part may be missing.
  kit::Task<bool> loadAll();

 protected:
  ChatState build() override;

 private:
  using Message = data::ChatMessageModel;

  QString destination(QStringView action = {}) const;
  std::optional<QString> chatToken() const;
  // Publishes the state as `apply` leaves it.
  template <typename Apply>
  void change(Apply apply);

  void syncIdentity();
  kit::Task<> start();
  void letGo();

  void lineIsUp();
  kit::Task<> catchUp();
  kit::Task<> fetchMissing();
  void freeDrafts();
  kit::Task<bool> lookBack();
  // Fails when none has come for too long. The work itself goes on: what comes late is not lost.
  template <typename T>
  kit::Task<T> whilePagesCome(kit::Clock& clock, kit::Task<T> work);
  // Brings more of the newest messages, as many as the service gives, and beyond these all.
  kit::Task<> reachBack();
  kit::Task<data::ChatHistoryResult> ask(std::int64_t limit, std::optional<std::int64_t> since);
  // Fails when the session has ended meanwhile.
  kit::Task<data::ChatHistoryResult> getPage(kit::Generation::Token session, std::int64_t limit,
                                             std::optional<std::int64_t> since);
  kit::Task<> lookAgain();
  // An answer keeps the text of a message that was deleted long ago: asks what became of those that
  // are quoted and too far back to be here.
  kit::Task<> lookUpQuoted();
  // `present` is newer than everything known here.
  void takeHistory(const data::ChatHistoryResult& history, bool present = false);
  void startAnew();

  void onFrame(const services::StompFrame& frame);
  void take(const kit::Json& frame);
  void takeNew(const Message& message);
  // The service has it: it need not be sent any more.
  void settle(const Message& message);
  void renew(ChatState& next, const Message& message, bool live);
  void update(ChatState& next, std::int64_t id, const std::function<void(Message&)>& apply);
  void settleChange(const Message& now, bool live);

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

  const QString meetingId_;
  std::shared_ptr<services::WebSocketService> service_;
  std::shared_ptr<data::ChatRepository> repository_;
  kit::Subscription everybody_, direct_;
  Merger merger_;
  std::optional<Outbox> outbox_;

  std::int64_t synced_ = 0;  // nothing is missing up to this id
  bool upToDate_ = false;    // since the line came up
  std::int64_t lastReadSent_ = 0;
  kit::Generation attempts_;  // to catch up: the latest one decides
  int failures_ = 0;          // since the history was last read
  kit::Generation session_;   // of the meeting
  kit::Generation edits_;     // of messages that are known
  kit::Timer nextLook_;
  ChatBeginning beginning_;
  kit::SingleFlight<bool> lookingBack_;
  kit::Timer nextWayBack_;
  kit::Duration lastPage_{};  // when it came
  int lastUpload_ = 0;
  QHash<QString, kit::SerialQueue> uploads_;  // by whom they are for
  ReadMarks marks_;
};

// By the meeting's id.
extern const kit::Family<kit::NotifierProvider<ChatNotifier>, QString> chatNotifierProvider;

// Switches of the chat panel, for all meetings.
extern const kit::Cell<bool> chatShowJoinLeaveEventsProvider;
extern const kit::Cell<bool> chatShowBookmarksOnlyProvider;

}  // namespace providers

// One meeting's chat: follows what the service tells, catches up after every drop of the line, and
// brings out what is written here.
//
// What is sent shows at once as a local echo. It stays in the outbox until the service's copy
// arrives, goes out again under the same id when the line was lost meanwhile, and is marked as not
// sent when the service stays silent on a line that works.
#pragma once

#include "kit/state/notifier.h"
#include "kit/tasks.h"
#include "providers/chat/merger.h"
#include "providers/chat/outbox.h"
#include "services/realtime/stomp_frame.h"

namespace data {
class ChatRepository;
struct ChatHistoryResult;
}  // namespace data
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

// What was written and not sent yet, with its mentions in markup.
struct UnsentText {
  std::optional<QString> recipientChatId;
  QString text;
  ChatState::Message replyTo;
};

struct OutgoingFile {
  QString name;
  QString mimeType;
  QByteArray bytes;
  QString preview;

  bool isImage() const { return mimeType.startsWith(u"image/"); }
};

class ChatNotifier : public kit::Notifier<ChatState> {
 public:
  explicit ChatNotifier(QString meetingId);
  ~ChatNotifier() override;

  // What is on screen: its messages are not unread.
  void setPanelOpen(bool open);
  void setActiveConversation(const std::optional<QString>& peer);
  // Outlives the panel, which closes or opens anew in another place.
  UnsentText unsent;

  // What to tell who may not write to these people now; empty for who may. What he tries to send or
  // to change nevertheless stays here.
  QString whyNotTo(const std::optional<QString>& peer) const;

  void send(OutgoingMessage message);
  // All in one message, which takes along what was written for the same people meanwhile. One such
  // message at a time: further files are not taken.
  kit::Task<> sendFiles(QList<OutgoingFile> files, std::optional<QString> recipientChatId);
  // For messages that were not sent, by their client id.
  void sendAgain(const QString& clientMessageId);
  void discard(const QString& clientMessageId);
  // For who leaves the meeting: what still waits goes out now. Answers with what could not.
  QList<data::ChatMessageModel> sendLast();
  // The same for files: answers with the names of those that were still under way.
  QStringList giveUpFiles();

  // False when the line is down, and for a change that is not allowed; then nothing happens. The
  // change shows when the service tells it.
  bool editMessage(std::int64_t messageId, const QString& text);
  bool deleteMessage(std::int64_t messageId);
  void markRead(std::int64_t messageId);
  // The conversation on screen shows its end. The service keeps one mark for all conversations: it
  // stays below the first message that was not opened yet.
  void markSeen();

  // These throw what the service refuses.
  kit::Task<> togglePin(std::int64_t messageId, bool pinned);
  kit::Task<> toggleBookmark(std::int64_t messageId, bool bookmarked);

  // Reads the history again, as it does by itself after a while.
  void reload();
  // Brings messages from before the first one. Never fails.
  kit::Task<> loadOlder();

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
  void clearUnread();
  kit::Task<> start();
  void letGo();

  void lineIsUp();
  kit::Task<> catchUp();
  kit::Task<> fetchMissing();
  kit::Task<> lookAgain();
  enum class History { older, news, present };
  void takeHistory(const data::ChatHistoryResult& history, History kind);
  void countUnread(ChatState& next, const Message& message) const;
  void startAnew();

  void onFrame(const services::StompFrame& frame);
  void take(const kit::Json& frame);
  void takeNew(const Message& message);
  // The service has it: it need not be sent any more.
  void settle(const Message& message);

  struct Uploaded {
    std::optional<data::ChatAttachmentDraft> draft;  // none when it did not work
    bool isTooLarge = false;
  };
  kit::Task<Uploaded> uploadAttachment(OutgoingFile file);
  Message echoOf(const OutgoingMessage& message, const QString& clientMessageId) const;
  kit::Task<> findUnanswered(QString clientMessageId);
  void markEcho(const QString& clientMessageId, bool notSent);

  const QString meetingId_;
  std::shared_ptr<services::WebSocketService> service_;
  std::shared_ptr<data::ChatRepository> repository_;
  kit::Subscription everybody_, direct_;
  Merger merger_;
  std::optional<Outbox> outbox_;

  std::int64_t synced_ = 0;  // nothing is missing up to this id
  bool hasHistory_ = false;  // of this session: what comes now is news
  bool upToDate_ = false;    // since the line came up
  std::int64_t lastReadSent_ = 0;
  QHash<QString, std::int64_t> seen_;  // by the other person; everybody's has no name
  int fetches_ = 0;
  int failures_ = 0;  // since the history was last read
  std::int64_t historyLimit_ = 0;
  bool loadingOlder_ = false;
  kit::Generation session_;  // of the meeting
  kit::Generation edits_;    // of messages that are known
  kit::Timer nextLook_;

  bool panelOpen_ = false;
  std::optional<QString> shownPeer_;
};

// By the meeting's id.
extern const kit::Family<kit::NotifierProvider<ChatNotifier>, QString> chatNotifierProvider;

// Switches of the chat panel, for all meetings.
extern const kit::Cell<bool> chatShowJoinLeaveEventsProvider;
extern const kit::Cell<bool> chatShowBookmarksOnlyProvider;

}  // namespace providers

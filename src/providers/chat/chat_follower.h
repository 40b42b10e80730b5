// One meeting's chat as the service tells it: follows what is said and changed, catches up after
// every drop of the line, brings older messages, and marks what is read, pinned or kept. What is
// written here is in chat_notifier.h.
#pragma once

#include "kit/state/basics.h"
#include "kit/state/notifier.h"
#include "kit/tasks.h"
#include "providers/chat/chat_pages.h"
#include "providers/chat/merger.h"
#include "providers/chat/read_marks.h"
#include "services/realtime/stomp_frame.h"

namespace services {
class WebSocketService;
}

namespace providers {

class ChatFollower : public kit::Notifier<ChatState> {
 public:
  explicit ChatFollower(QString meetingId) : meetingId_(std::move(meetingId)) {}

  // What is on screen: its messages are not unread.
  void setPanelOpen(bool open);
  void setActiveConversation(const std::optional<QString>& peer);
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
  using Message = data::ChatMessageModel;

  ChatState build() override;
  // Whether the meeting has ended for the user.
  bool hasEnded() const;

  // --- What is written here hears of it ---

  // After a drop of the line nobody knows what arrived: it waits until the service has told.
  virtual void holdBack() = 0;
  virtual void sendWaiting() = 0;
  // The service has it: it need not be sent any more.
  virtual void settle(const Message& message) = 0;
  // How a message is now. Answers whether a change of it is still on its way to the service.
  virtual bool settleChange(const Message& now, bool live) = 0;

  // --- What it uses ---

  // Publishes the state as `apply` leaves it.
  template <typename Apply>
  void change(Apply apply) {
    if (!alive()) return;
    ChatState next = state();
    apply(next);
    // What he finds when he comes is as old as its date says.
    const auto& before = state().unreadByPeer;
    for (const auto& [peer, unread] : next.unreadByPeer.asKeyValueRange())
      if (state().newestId > 0 && unread > before.value(peer))
        next.calledAt[peer] = ref().read(kit::clockProvider)->monotonic();
    setState(std::move(next));
  }
  void syncIdentity();
  // Where the service takes messages, and what is done to them.
  QString destination(QStringView action = {}) const;
  // Brings what came or changed unheard.
  kit::Task<> lookAgain();

  const QString meetingId_;
  Merger merger_;

 private:
  kit::Task<> start();
  void lineIsUp();
  kit::Task<> catchUp();
  kit::Task<> fetchMissing();
  kit::Task<bool> lookBack();
  // An answer keeps the text of a message that was deleted long ago: asks what became of those that
  // are quoted and too far back to be here.
  kit::Task<> lookUpQuoted();
  // `present` is newer than everything known here.
  void takeHistory(const data::ChatHistoryResult& history, bool present = false);
  void lookAtDrafts();
  void noteSession();
  kit::Task<bool> tellsOfAnother(const data::ChatHistoryResult& page);
  void noteNews(const Message& message);
  kit::Task<> begins(Message message);
  void ends(const Message& message);
  void startAnew();

  void onFrame(const services::StompFrame& frame);
  void take(const kit::Json& frame);
  void takeNew(const Message& message);
  void renew(ChatState& next, const Message& message, bool live);
  void update(ChatState& next, std::int64_t id, const std::function<void(Message&)>& apply);

  std::shared_ptr<services::WebSocketService> service_;
  kit::Subscription everybody_, direct_;
  std::optional<ChatPages> pages_;
  ReadMarks marks_;
  std::int64_t lastReadSent_ = 0;

  // Nothing is missing between these ids. What came live may stand before the first one.
  std::int64_t oldest_ = 0;
  std::int64_t synced_ = 0;
  bool upToDate_ = false;     // since the line came up
  kit::Generation attempts_;  // to catch up: the latest one decides
  int failures_ = 0;          // since the history was last read
  kit::Generation edits_;     // of messages that are known
  kit::Timer nextLook_;
  kit::SingleFlight<bool> lookingBack_;
  kit::Timer nextWayBack_;
};

}  // namespace providers

#include "providers/chat/chat_follower.h"

#include "data/repositories/meeting_repository.h"
#include "providers/chat/chat_drafts.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/rights/own_place.h"
#include "providers/rights/rights.h"
#include "providers/room_session/missed_end.h"
#include "providers/room_session/room_notifier.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

constexpr std::int64_t firstPage = 200;
// No service gives fewer messages at a time when there are more.
constexpr qsizetype smallestPage = 20;
constexpr int mostFailures = 3;

bool isOver(const RoomState& room) {
  return room.end() && room.end()->reason == data::RoomEnd::Reason::ended;
}

}  // namespace

ChatState ChatFollower::build() {
  service_ = ref().read(services::websocketServiceProvider);
  pages_.emplace(ref(), meetingId_);

  // The service may outlive this holder, and calls into it end with the holder's handles.
  const auto weak = std::weak_ptr(std::static_pointer_cast<ChatFollower>(shared_from_this()));
  const auto hear = [weak](const services::StompFrame& frame) {
    const auto holder = weak.lock();
    if (holder && holder->alive()) holder->onFrame(frame);
  };
  const QString chat = u"/meeting/"_s + meetingId_ + u"/chat"_s;
  everybody_ = service_->subscribe(u"/topic"_s + chat, hear);
  direct_ = service_->subscribe(u"/user/queue"_s + chat, hear);
  ref().onDispose([this] {
    everybody_.cancel();
    direct_.cancel();
    nextLook_.cancel();
  });

  ref().listen(webSocketNotifierProvider, withEachConnection([this] { lineIsUp(); }));
  ref().listen(roomNotifierProvider, [this](const RoomState* before, const RoomState& now) {
    syncIdentity();
    // The service answers no guest before he is in. Whom the program brings back has written on.
    const bool enters = before && before->isConnecting() && now.isConnected();
    if (enters && !ref().read(ownSessionProvider(meetingId_))) lookAtDrafts();
    if (before && isOver(*before) && !isOver(now)) return startAnew();
    noteSession();
  });
  kit::spawn(start(), u"[chat] opening"_s);
  return {.loading = true};
}

kit::Task<> ChatFollower::start() {
  const auto kept = self();
  co_await kit::nextTurn();
  if (!alive()) co_return;
  syncIdentity();
  lookAtDrafts();
  co_await catchUp();
}

void ChatFollower::lookAtDrafts() {
  kit::spawn(forgetEarlierDrafts(ref(), meetingId_, ref().read(roomNotifierProvider).chatToken()),
             u"[chat] what was written earlier"_s);
}

QString ChatFollower::destination(QStringView action) const {
  return u"/app/meeting/"_s + meetingId_ + u"/chat"_s + action.toString();
}

void ChatFollower::syncIdentity() {
  const QString chatId = ref().read(ownPlaceProvider).canonicalId;
  if (chatId.isEmpty() || chatId == state().myChatId) return;
  change([&](ChatState& next) {
    Merger::setIdentity(next, chatId);
    marks_.countAnew(next);
  });
}

// What is on screen

void ChatFollower::setPanelOpen(bool open) {
  change([&](ChatState& next) { marks_.show(next, open, marks_.shownPeer()); });
}

void ChatFollower::setActiveConversation(const std::optional<QString>& peer) {
  change([&](ChatState& next) { marks_.show(next, marks_.isOpen(), peer); });
}

void ChatFollower::markRead(std::int64_t messageId) {
  if (messageId <= lastReadSent_ || !alive()) return;
  if (service_->state() != services::WsConnectionState::connected) return;
  if (service_->send({{"lastReadMessageId", messageId}}, destination(u"/read")))
    lastReadSent_ = messageId;
}

void ChatFollower::markSeen() {
  if (!alive()) return;
  // What the service knows to be read needs no second look.
  const auto mine = state().readers.value(state().myChatId.value_or(QString()));
  const auto known = std::max(lastReadSent_, mine.lastReadMessageId);
  if (const auto last = marks_.seeEnd(state(), known); last > known) markRead(last);
}

kit::Task<> ChatFollower::togglePin(std::int64_t messageId, bool pinned) {
  const auto kept = self();
  demand(ref(), Act::lead);
  const auto token = ref().read(roomNotifierProvider).chatToken();
  const auto repository = ref().read(data::meetingRepositoryProvider);
  co_await repository->pinChatMessage(meetingId_, messageId, pinned, token);
}

kit::Task<> ChatFollower::toggleBookmark(std::int64_t messageId, bool bookmarked) {
  const auto kept = self();
  const auto token = ref().read(roomNotifierProvider).chatToken();
  const auto repository = ref().read(data::meetingRepositoryProvider);
  const auto mark = [this, messageId](bool on) {
    edits_.next();
    change([&](ChatState& next) {
      merger_.update(next, messageId, [&](Message& message) { message.bookmarked = on; });
    });
  };
  mark(bookmarked);
  try {
    co_await repository->bookmarkMessage(meetingId_, messageId, bookmarked, token);
    edits_.next();
  } catch (...) {
    mark(!bookmarked);
    throw;
  }
}

// History

void ChatFollower::lineIsUp() {
  syncIdentity();
  upToDate_ = false;
  holdBack();
  kit::spawn(catchUp(), u"[chat] catching up"_s);
}

void ChatFollower::reload() {
  if (alive() && !state().loading) kit::spawn(catchUp(), u"[chat] loading again"_s);
}

// What waits goes out afterwards, for then it is known what the service has already. A service that
// never tells must not keep people from writing.
kit::Task<> ChatFollower::catchUp() {
  const auto kept = self();
  const auto clock = ref().read(kit::clockProvider);
  const auto attempt = attempts_.next();
  if (hasEnded()) co_return;
  change([](ChatState& next) { next.loading = true; });
  bool complete = false;
  try {
    co_await fetchMissing();
    complete = true;
  } catch (...) {
    if (alive()) kit::logWarning(u"Chat history backfill failed: "_s + kit::currentErrorText());
  }
  if (!alive() || !attempt.current()) co_return;
  change([&](ChatState& next) {
    next.loading = false;
    next.loadFailed = !complete && next.messages.isEmpty();
  });
  upToDate_ = complete;
  noteSession();
  failures_ = complete ? 0 : failures_ + 1;
  if (complete || failures_ >= mostFailures) sendWaiting();
  if (complete) kit::spawn(lookUpQuoted(), u"[chat] looking up quoted messages"_s);
  // Between the answer and the first live message one may have slipped through, and changes of
  // older messages are in no list of new ones. Both come with a second look.
  nextLook_ = clock->after(complete ? 2s : 5s, [this, complete] {
    kit::spawn(complete ? lookAgain() : catchUp(), u"[chat] looking again"_s);
  });
}

// At first the newest messages, later whatever follows the last one that is known. However much the
// service gives at a time, it goes on from there until nothing comes.
kit::Task<> ChatFollower::fetchMissing() {
  const auto kept = self();
  for (bool more = true; more;) {
    const auto since = synced_;
    const auto page = co_await (since > 0 ? pages_->after(since) : pages_->newest(firstPage));
    if (co_await tellsOfAnother(page)) throw std::runtime_error("the meeting has ended");
    // Another attempt has begun the history meanwhile: some may be missing between the two pages.
    if (since == 0 && synced_ > 0) continue;
    synced_ = std::max(synced_, newestIn(page.messages));
    marks_.found(synced_);
    takeHistory(page);
    more = since > 0 && newestIn(page.messages) > since;
    if (since > 0) continue;
    oldest_ = oldestIn(page.messages);
    const bool mayBeCut = page.sent >= smallestPage && !page.messages.isEmpty();
    change([&](ChatState& next) { next.hasOlder = mayBeCut; });
    if (page.sent < firstPage) freeChatDrafts(ref(), meetingId_, state());
  }
}

// What was here before an outage may have changed, too, however much has followed since.
kit::Task<> ChatFollower::lookAgain() {
  const auto kept = self();
  const auto edits = edits_.current();
  const auto limit =
      std::clamp<std::int64_t>(state().messages.size(), firstPage, ChatPages::largest);
  try {
    const auto page = co_await pages_->newest(limit);
    if (co_await tellsOfAnother(page)) co_return;
    takeHistory(page, edits.current());
  } catch (...) {
    if (alive()) kit::logWarning(u"Chat history backfill failed: "_s + kit::currentErrorText());
  }
}

kit::Task<bool> ChatFollower::loadOlder() {
  const auto kept = self();
  co_return co_await lookingBack_.run([this] { return lookBack(); });
}

kit::Task<bool> ChatFollower::lookBack() {
  const auto kept = self();
  if (!alive() || !state().hasOlder) co_return false;
  const auto clock = ref().read(kit::clockProvider);
  const auto tell = [this](bool loading) {
    change([&](ChatState& next) { next.loadingOlder = loading; });
  };
  nextWayBack_.cancel();
  tell(true);
  try {
    const auto known = oldest_;
    // As many as the service gives at a time. When these bring nothing older, all.
    if (!pages_->hasBeginning()) {
      const auto page = co_await pages_->newest(ChatPages::largest);
      takeHistory(page);
      oldest_ = std::min(known, oldestIn(page.messages));
    }
    if (oldest_ == known) {
      takeHistory(co_await pages_->allBefore(known));
      change([](ChatState& next) { next.hasOlder = false; });
    }
    co_await lookUpQuoted();
  } catch (...) {
    kit::logWarning(u"Older chat messages could not be loaded: "_s + kit::currentErrorText());
    // Who waits for them asks again at once.
    nextWayBack_ = clock->after(5s, [tell] { tell(false); });
    co_return false;
  }
  tell(false);
  co_return true;
}

kit::Task<bool> ChatFollower::loadAll() {
  const auto kept = self();
  try {
    co_await pages_->whileTheyCome(fetchMissing());
    while (co_await pages_->whileTheyCome(loadOlder())) continue;
  } catch (...) {
    kit::logWarning(u"A part of the chat could not be loaded: "_s + kit::currentErrorText());
    co_return false;
  }
  co_return alive() && !state().hasOlder;
}

kit::Task<> ChatFollower::lookUpQuoted() {
  const auto kept = self();
  if (!alive() || !state().hasOlder) co_return;
  const auto quoted = merger_.quotedElsewhere();
  std::int64_t known = 0;
  for (const auto id : quoted) {
    if (id <= known) continue;
    // No more than lead to the last one: mostly there is only one.
    const auto limit = std::min(ChatPages::largest, quoted.last() - id + 1);
    const auto page = co_await pages_->after(id - 1, limit);
    known = std::max(id, newestIn(page.messages));
    change([&](ChatState& next) {
      for (const auto& message : page.messages)
        if (message.id && message.deleted) renew(next, message, false);
    });
  }
}

void ChatFollower::takeHistory(const data::ChatHistoryResult& history, bool present) {
  change([&](ChatState& next) {
    for (const auto& reader : history.readers) Merger::applyReader(next, reader);
    for (const auto& message : history.messages) {
      const bool isNew = merger_.merge(next, message);
      if (isNew) marks_.count(next, message);
      // What is deleted stays so, whatever has changed since.
      if (!isNew && (present || message.deleted) && message.id) renew(next, message, false);
      settle(message);
    }
  });
}

bool ChatFollower::hasEnded() const { return isOver(ref().read(roomNotifierProvider)); }

// Once the user is in the meeting and the chat is here.
void ChatFollower::noteSession() {
  const auto cell = ownSessionProvider(meetingId_);
  if (!upToDate_ || ref().read(cell) || !ref().read(roomNotifierProvider).isConnected()) return;
  SessionSign session;
  state().messages.forEach([&](const auto& one) { session.read(*one); });
  // So much is not said before the host comes.
  const bool isLong = state().hasOlder && state().messages.size() >= firstPage;
  if (session == SessionSign() && isLong) session = {oldest_, true};
  ref().set(cell, session);
}

// Others may meet here by now: they neither read what is written here nor are they read.
kit::Task<bool> ChatFollower::tellsOfAnother(const data::ChatHistoryResult& page) {
  if (!ref().read(ownSessionProvider(meetingId_))) co_return false;
  if (co_await ref().holder(roomNotifierProvider)->missedTheEnd()) co_return true;
  for (const auto& message : page.messages) noteNews(message);
  co_return false;
}

// For whoever waits for the start. He may have lost the room meanwhile.
void ChatFollower::noteNews(const Message& message) {
  if (!alive() || sessionNewsIn(message) == SessionNews::none) return;
  const auto cell = ownSessionProvider(meetingId_);
  auto known = ref().read(cell);
  if (!known || known->hasBegun || message.id <= known->messageId) return;
  known->read(message);
  ref().set(cell, known);
}

kit::Task<> ChatFollower::begins(Message message) {
  const auto kept = self();
  if (co_await ref().holder(roomNotifierProvider)->missedTheEnd() || !alive()) co_return;
  noteNews(message);
  startAnew();
}

void ChatFollower::ends(const Message& message) {
  const auto known = ref().read(ownSessionProvider(meetingId_));
  if (known && message.id > known->messageId) ref().holder(roomNotifierProvider)->hearEnd();
}

void ChatFollower::startAnew() {
  pages_->startAnew();
  synced_ = 0;
  upToDate_ = false;
  lastReadSent_ = 0;
  change([&](ChatState& next) {
    merger_.startAnew(next);
    marks_.startAnew(next);
  });
  kit::spawn(catchUp(), u"[chat] a new session"_s);
}

// What the service tells

void ChatFollower::onFrame(const services::StompFrame& frame) {
  if (frame.body.isEmpty() || hasEnded()) return;
  try {
    const auto json = kit::parseJson(frame.body);
    if (!json) throw std::runtime_error("not JSON");
    if (json->is_object()) take(*json);
  } catch (...) {
    kit::logWarning(u"Unparseable chat frame: "_s + kit::currentErrorText());
  }
}

void ChatFollower::take(const kit::Json& frame) {
  const QString op = kit::textMember(frame, "op").value_or(QString());
  if (op == u"RECEIPT") {
    const auto id = kit::integerMember(frame, "lastReadMessageId");
    if (!id) return;
    const data::ChatReader reader{kit::textMember(frame, "senderChatId").value_or(QString()),
                                  kit::textMember(frame, "senderName"), *id};
    return change([&](ChatState& next) { Merger::applyReader(next, reader); });
  }
  const auto message = Message::fromJson(frame);
  const auto news = sessionNewsIn(message);
  if (news == SessionNews::start) return kit::spawn(begins(message), u"[chat] a new session"_s);
  if (news == SessionNews::end) ends(message);
  const bool pins = op == u"PIN" || op == u"UNPIN";
  if (!pins && op != u"EDIT" && op != u"DELETE") return takeNew(message);
  if (!message.id) return;
  edits_.next();
  change([&](ChatState& next) {
    if (!pins) return renew(next, message, true);
    update(next, *message.id, [&](Message& known) {
      known.pinnedAt = message.pinnedAt;
      known.pinnedByName = message.pinnedByName;
    });
  });
}

// The present version of a message that is known.
void ChatFollower::renew(ChatState& next, const Message& message, bool live) {
  const bool changing = settleChange(message, live);
  if (message.deleted) {
    if (const auto known = next.find(*message.id)) marks_.count(next, *known, -1);
    merger_.noteDeleted(next, *message.id);
  }
  update(next, *message.id, [&](Message& known) {
    // A live frame is the same for everybody and knows nobody's bookmarks.
    const bool bookmarked = live ? known.bookmarked : message.bookmarked;
    known = message;
    known.bookmarked = bookmarked;
    known.changing = changing;
  });
}

// Older ones may be on their way here as they were before.
void ChatFollower::update(ChatState& next, std::int64_t id,
                          const std::function<void(Message&)>& apply) {
  if (!merger_.update(next, id, apply)) pages_->update(id, apply);
}

void ChatFollower::takeNew(const Message& message) {
  const bool saysNothing = message.content.isEmpty() && !message.hasAttachments();
  if (!message.id && saysNothing && !message.isSystem())
    return kit::logWarning(u"A chat frame without a message"_s);
  change([&](ChatState& next) {
    if (merger_.merge(next, message)) marks_.count(next, message);
  });
  settle(message);
  if (upToDate_) synced_ = std::max(synced_, message.id.value_or(0));
}

}  // namespace providers

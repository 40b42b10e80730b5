#include "providers/chat/chat_notifier.h"

#include "data/repositories/meeting_repository.h"
#include "l10n/localization.h"
#include "providers/chat/chat_drafts.h"
#include "providers/chat/chat_people.h"
#include "providers/chat/mentions.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/rights/own_place.h"
#include "providers/rights/rights.h"
#include "providers/room_session/room_notifier.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

constexpr std::int64_t firstPage = 200;
// No service gives fewer messages at a time when there are more.
constexpr qsizetype smallestPage = 20;
constexpr int mostFailures = 3;
// For the next page: who saves the chat when the line is gone may be about to leave.
constexpr kit::Duration savingPatience = 5s;

// Corrections and deletions of a message stand in the outbox under this.
QString changeOf(std::int64_t messageId) { return u'#' + QString::number(messageId); }
std::optional<std::int64_t> changedBy(const QString& id) {
  return id.startsWith(u'#') ? std::optional<std::int64_t>(id.sliced(1).toLongLong())
                             : std::nullopt;
}

}  // namespace

const kit::Family<kit::NotifierProvider<ChatNotifier>, QString> chatNotifierProvider{
    "chat", kit::Keep::whileUsed};
const kit::Cell<bool> chatShowJoinLeaveEventsProvider{"chatShowJoinLeaveEvents", false};
const kit::Cell<bool> chatShowBookmarksOnlyProvider{"chatShowBookmarksOnly", false};

ChatNotifier::ChatNotifier(QString meetingId) : meetingId_(std::move(meetingId)) {}
ChatNotifier::~ChatNotifier() = default;

ChatState ChatNotifier::build() {
  service_ = ref().read(services::websocketServiceProvider);
  repository_ = ref().read(data::chatRepositoryProvider);

  // The service may outlive this holder, and calls into it end with the holder's handles.
  const auto weak = std::weak_ptr(std::static_pointer_cast<ChatNotifier>(shared_from_this()));
  outbox_.emplace(
      ref().read(kit::clockProvider),
      Outbox::Events{
          [this](const auto& one) { return service_->send(one.payload, one.destination); },
          [this](const QString& id) {
            kit::spawn(findUnanswered(id), u"[chat] looking for a message"_s);
          }});
  const auto hear = [weak](const services::StompFrame& frame) {
    const auto holder = weak.lock();
    if (holder && holder->alive()) holder->onFrame(frame);
  };
  const QString chat = u"/meeting/"_s + meetingId_ + u"/chat"_s;
  everybody_ = service_->subscribe(u"/topic"_s + chat, hear);
  direct_ = service_->subscribe(u"/user/queue"_s + chat, hear);
  ref().onDispose([weak] {
    if (const auto holder = weak.lock()) holder->letGo();
  });

  ref().listen(webSocketNotifierProvider, withEachConnection([this] { lineIsUp(); }));
  ref().listen(roomNotifierProvider, [this](const auto*, const auto&) { syncIdentity(); });
  kit::spawn(start(), u"[chat] opening"_s);
  return {.loading = true};
}

void ChatNotifier::letGo() {
  everybody_.cancel();
  direct_.cancel();
  nextLook_.cancel();
  outbox_.reset();
}

kit::Task<> ChatNotifier::start() {
  const auto kept = self();
  co_await kit::nextTurn();
  if (!alive()) co_return;
  syncIdentity();
  co_await catchUp();
}

template <typename Apply>
void ChatNotifier::change(Apply apply) {
  if (!alive()) return;
  ChatState next = state();
  apply(next);
  setState(std::move(next));
}

QString ChatNotifier::destination(QStringView action) const {
  return u"/app/meeting/"_s + meetingId_ + u"/chat"_s + action.toString();
}

std::optional<QString> ChatNotifier::chatToken() const {
  return ref().read(roomNotifierProvider).chatToken();
}

void ChatNotifier::syncIdentity() {
  const QString chatId = ref().read(ownPlaceProvider).canonicalId;
  if (chatId.isEmpty() || chatId == state().myChatId) return;
  change([&](ChatState& next) {
    Merger::setIdentity(next, chatId);
    marks_.countAnew(next);
  });
}

// What is on screen

void ChatNotifier::setPanelOpen(bool open) {
  change([&](ChatState& next) { marks_.show(next, open, marks_.shownPeer()); });
}

void ChatNotifier::setActiveConversation(const std::optional<QString>& peer) {
  change([&](ChatState& next) { marks_.show(next, marks_.isOpen(), peer); });
}

// History

void ChatNotifier::lineIsUp() {
  syncIdentity();
  upToDate_ = false;
  outbox_->holdBack();
  kit::spawn(catchUp(), u"[chat] catching up"_s);
}

void ChatNotifier::reload() {
  if (alive() && !state().loading) kit::spawn(catchUp(), u"[chat] loading again"_s);
}

// What waits goes out afterwards, for then it is known what the service has already. A service that
// never tells must not keep people from writing.
kit::Task<> ChatNotifier::catchUp() {
  const auto kept = self();
  const auto clock = ref().read(kit::clockProvider);
  const auto attempt = attempts_.next();
  change([](ChatState& next) { next.loading = true; });
  bool complete = false;
  try {
    co_await fetchMissing();
    complete = true;
  } catch (...) {
    kit::logWarning(u"Chat history backfill failed: "_s + kit::currentErrorText());
  }
  if (!alive() || !attempt.current()) co_return;
  change([&](ChatState& next) {
    next.loading = false;
    next.loadFailed = !complete && next.messages.isEmpty();
  });
  upToDate_ = complete;
  failures_ = complete ? 0 : failures_ + 1;
  if (complete || failures_ >= mostFailures) outbox_->flush();
  if (complete) kit::spawn(lookUpQuoted(), u"[chat] looking up quoted messages"_s);
  // Between the answer and the first live message one may have slipped through, and changes of
  // older messages are in no list of new ones. Both come with a second look.
  nextLook_ = clock->after(complete ? 2s : 5s, [this, complete] {
    kit::spawn(complete ? lookAgain() : catchUp(), u"[chat] looking again"_s);
  });
}

// At first the newest messages, later whatever follows the last one that is known. However much the
// service gives at a time, it goes on from there until nothing comes.
kit::Task<> ChatNotifier::fetchMissing() {
  const auto kept = self();
  const auto session = session_.current();
  for (bool more = true; more;) {
    const auto since = synced_ > 0 ? std::optional(synced_) : std::nullopt;
    const auto limit = since ? largestPage : firstPage;
    const auto history = co_await ask(limit, since);
    if (!alive() || !session.current()) co_return;
    more = since && newestIn(history) > *since;
    synced_ = std::max(synced_, newestIn(history));
    marks_.found(synced_);
    takeHistory(history);
    if (since) continue;
    const bool mayBeCut = history.sent >= smallestPage && !history.messages.isEmpty();
    change([&](ChatState& next) { next.hasOlder = mayBeCut; });
    if (history.sent < limit) freeDrafts();
  }
}

// With the whole chat here, a message that is missing stood in an earlier session of the meeting:
// there it can be neither corrected nor answered any more.
void ChatNotifier::freeDrafts() {
  const auto isGone = [&](const ChatState::Message& message) {
    return message && message->id && !state().find(*message->id);
  };
  const auto cell = chatDrafts(ref(), meetingId_);
  auto drafts = ref().read(cell);
  for (auto& draft : drafts) {
    if (isGone(draft.replyTo)) draft.replyTo.reset();
    if (isGone(draft.corrected)) draft.endCorrection();
  }
  ref().set(cell, drafts);
}

// What was here before an outage may have changed, too, however much has followed since.
kit::Task<> ChatNotifier::lookAgain() {
  const auto kept = self();
  const auto session = session_.current();
  const auto edits = edits_.current();
  const auto limit = std::clamp<std::int64_t>(state().messages.size(), firstPage, largestPage);
  try {
    const auto history = co_await repository_->getHistory(meetingId_, chatToken(), limit);
    if (alive() && session.current()) takeHistory(history, edits.current());
  } catch (...) {
    kit::logWarning(u"Chat history backfill failed: "_s + kit::currentErrorText());
  }
}

kit::Task<bool> ChatNotifier::loadOlder() {
  const auto kept = self();
  co_return co_await lookingBack_.run([this] { return lookBack(); });
}

kit::Task<bool> ChatNotifier::lookBack() {
  const auto kept = self();
  if (!alive() || !state().hasOlder) co_return false;
  const auto clock = ref().read(kit::clockProvider);
  const auto tell = [this](bool loading) {
    change([&](ChatState& next) { next.loadingOlder = loading; });
  };
  nextWayBack_.cancel();
  tell(true);
  try {
    co_await reachBack();
  } catch (...) {
    kit::logWarning(u"Older chat messages could not be loaded: "_s + kit::currentErrorText());
    // Who waits for them asks again at once.
    nextWayBack_ = clock->after(5s, [tell] { tell(false); });
    co_return false;
  }
  tell(false);
  co_return true;
}

template <typename T>
kit::Task<T> ChatNotifier::whilePagesCome(kit::Clock& clock, kit::Task<T> work) {
  const auto kept = self();
  const kit::Completer<T> outcome;
  lastPage_ = clock.monotonic();
  const auto watch = clock.every(1s, [&, outcome] {
    if (clock.monotonic() - lastPage_ >= savingPatience) outcome.fail(kit::TimedOut());
  });
  outcome.follow(std::move(work));
  co_return co_await outcome;
}

kit::Task<bool> ChatNotifier::loadAll() {
  const auto kept = self();
  const auto clock = ref().read(kit::clockProvider);
  try {
    co_await whilePagesCome(*clock, fetchMissing());
    while (co_await whilePagesCome(*clock, loadOlder())) continue;
  } catch (...) {
    kit::logWarning(u"A part of the chat could not be loaded: "_s + kit::currentErrorText());
    co_return false;
  }
  co_return alive() && !state().hasOlder;
}

kit::Task<> ChatNotifier::reachBack() {
  const auto kept = self();
  const auto ask = [this, session = session_.current()](std::int64_t limit,
                                                        std::optional<std::int64_t> since) {
    return getPage(session, limit, since);
  };
  const auto first = state().messages.at(0)->id.value_or(0);
  if (beginning_.isEmpty()) {
    takeHistory(co_await ask(largestPage, std::nullopt));
    if (state().messages.at(0)->id.value_or(0) < first) co_return co_await lookUpQuoted();
  }
  takeHistory(co_await beginning_.readUntil(first, ask));
  change([](ChatState& next) { next.hasOlder = false; });
}

kit::Task<data::ChatHistoryResult> ChatNotifier::ask(std::int64_t limit,
                                                     std::optional<std::int64_t> since) {
  const auto kept = self();
  const auto clock = ref().read(kit::clockProvider);
  auto page = co_await repository_->getHistory(meetingId_, chatToken(), limit, since);
  lastPage_ = clock->monotonic();
  co_return page;
}

kit::Task<data::ChatHistoryResult> ChatNotifier::getPage(kit::Generation::Token session,
                                                         std::int64_t limit,
                                                         std::optional<std::int64_t> since) {
  const auto kept = self();
  auto page = co_await ask(limit, since);
  if (!alive() || !session.current()) throw std::runtime_error("the chat has ended");
  co_return page;
}

kit::Task<> ChatNotifier::lookUpQuoted() {
  const auto kept = self();
  if (!alive() || !state().hasOlder) co_return;
  const auto session = session_.current();
  const auto quoted = merger_.quotedElsewhere();
  std::int64_t known = 0;
  for (const auto id : quoted) {
    if (id <= known) continue;
    // No more than lead to the last one: mostly there is only one. Some services refuse 0.
    const auto limit = std::min(largestPage, quoted.last() - id + 1);
    const auto page = co_await getPage(session, limit, std::max<std::int64_t>(1, id - 1));
    known = std::max(id, newestIn(page));
    change([&](ChatState& next) {
      for (const auto& message : page.messages)
        if (message.id && message.deleted) renew(next, message, false);
    });
  }
}

void ChatNotifier::takeHistory(const data::ChatHistoryResult& history, bool present) {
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

// Another session of the meeting begins with an empty chat.
void ChatNotifier::startAnew() {
  session_.next();
  synced_ = 0;
  beginning_ = {};
  lastReadSent_ = 0;
  change([&](ChatState& next) {
    merger_.startAnew(next);
    marks_.startAnew(next);
  });
  kit::spawn(catchUp(), u"[chat] a new session"_s);
}

// What the service tells

void ChatNotifier::onFrame(const services::StompFrame& frame) {
  if (frame.body.isEmpty()) return;
  try {
    const auto json = kit::parseJson(frame.body);
    if (!json) throw std::runtime_error("not JSON");
    if (json->is_object()) take(*json);
  } catch (...) {
    kit::logWarning(u"Unparseable chat frame: "_s + kit::currentErrorText());
  }
}

void ChatNotifier::take(const kit::Json& frame) {
  const QString op = kit::textMember(frame, "op").value_or(QString());
  if (op == u"RECEIPT") {
    const auto id = kit::integerMember(frame, "lastReadMessageId");
    if (!id) return;
    const data::ChatReader reader{kit::textMember(frame, "senderChatId").value_or(QString()),
                                  kit::textMember(frame, "senderName"), *id};
    return change([&](ChatState& next) { Merger::applyReader(next, reader); });
  }
  const auto message = Message::fromJson(frame);
  if (message.isSystem() && message.eventType == u"MEETING_STARTED"_s) return startAnew();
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
void ChatNotifier::renew(ChatState& next, const Message& message, bool live) {
  settleChange(message, live);
  if (message.deleted) {
    if (const auto known = next.find(*message.id)) marks_.count(next, *known, -1);
    merger_.noteDeleted(next, *message.id);
  }
  update(next, *message.id, [&](Message& known) {
    // A live frame is the same for everybody and knows nobody's bookmarks.
    const bool bookmarked = live ? known.bookmarked : message.bookmarked;
    known = message;
    known.bookmarked = bookmarked;
    known.changing = outbox_->contains(changeOf(*message.id));
  });
}

// Older ones may be on their way here as they were before.
void ChatNotifier::update(ChatState& next, std::int64_t id,
                          const std::function<void(Message&)>& apply) {
  if (!merger_.update(next, id, apply)) beginning_.update(id, apply);
}

void ChatNotifier::takeNew(const Message& message) {
  const bool saysNothing = message.content.isEmpty() && !message.hasAttachments();
  if (!message.id && saysNothing && !message.isSystem())
    return kit::logWarning(u"A chat frame without a message"_s);
  change([&](ChatState& next) {
    if (merger_.merge(next, message)) marks_.count(next, message);
  });
  settle(message);
  if (upToDate_) synced_ = std::max(synced_, message.id.value_or(0));
}

// What is written here

void ChatNotifier::settle(const Message& message) {
  if (message.id && message.clientMessageId) outbox_->remove(*message.clientMessageId);
}

// A live frame about the message answers what was sent, whatever became of the text in it.
void ChatNotifier::settleChange(const Message& now, bool live) {
  const QString id = changeOf(*now.id);
  const auto* const wish = outbox_->newest(id);
  if (!wish) return;
  const auto text = kit::textMember(wish->payload, "content");
  if (!now.deleted) {
    if (live || text == now.content) outbox_->answered(id);
  } else {
    outbox_->remove(id);
    // Its message has gone meanwhile.
    if (text) giveBack(state().peerOf(now), *text, nullptr);
  }
}

ChatNotifier::Message ChatNotifier::echoOf(const OutgoingMessage& message,
                                           const QString& clientMessageId) const {
  Message echo{.meetingUuid = meetingId_,
               .senderChatId = state().myChatId.value_or(QString()),
               .senderName = u"You"_s,
               .recipientChatId = message.recipientChatId,
               .content = message.text,
               .contentType = message.contentType,
               .clientMessageId = clientMessageId,
               .mentions = mentionedChatIds(message.text),
               .sentAt = ref().read(kit::clockProvider)->now(),
               .localEcho = true};
  if (const auto& quoted = message.replyTo)
    echo.replyTo = {quoted->id, quoted->senderName,
                    quoted->deleted ? std::nullopt : std::optional(quoted->content),
                    quoted->contentType, quoted->deleted};
  for (const auto& draft : message.attachments) echo.attachments += draft.toAttachment();
  return echo;
}

QString ChatNotifier::whyNotTo(const std::optional<QString>& peer) const {
  return chatRules(ref(), meetingId_).whyNotTo(peer);
}

void ChatNotifier::send(OutgoingMessage message) {
  message.text = message.text.trimmed();
  if (!alive() || (message.text.isEmpty() && message.attachments.isEmpty())) return;
  if (!whyNotTo(message.recipientChatId).isEmpty()) return;
  syncIdentity();
  const QString id = ref().read(kit::randomProvider)->uuid();
  change([&](ChatState& next) { merger_.merge(next, echoOf(message, id)); });

  kit::Json payload = kit::Json::object();
  if (message.recipientChatId) payload["recipientChatId"] = *message.recipientChatId;
  payload["content"] = message.text;
  payload["clientMessageId"] = id;
  if (message.replyTo && message.replyTo->id) payload["replyToId"] = *message.replyTo->id;
  payload["contentType"] = message.contentType;
  for (const auto& draft : message.attachments) payload["attachments"].push_back(draft.toWire());
  outbox_->add(id, {destination(), std::move(payload)});
}

// The answer may have been lost: the history says whether the message arrived.
kit::Task<> ChatNotifier::findUnanswered(QString id) {
  const auto kept = self();
  if (ref().read(webSocketNotifierProvider).isConnected()) co_await lookAgain();
  if (!alive() || !outbox_->contains(id)) co_return;
  if (const auto message = changedBy(id)) {
    const QString text = giveBackChange(*message);
    co_return tellLoss({.change = text.isEmpty() ? l10n::texts().commonDelete() : text});
  }
  outbox_->rest(id);
  markEcho(id, true);
}

void ChatNotifier::markEcho(const QString& clientMessageId, bool notSent) {
  change([&](ChatState& next) {
    merger_.updateEcho(next, clientMessageId, [&](Message& echo) { echo.notSent = notSent; });
  });
}

void ChatNotifier::sendAgain(const QString& clientMessageId) {
  if (!alive() || !outbox_->contains(clientMessageId)) return;
  markEcho(clientMessageId, false);
  outbox_->tryAgain(clientMessageId);
}

void ChatNotifier::discard(const QString& clientMessageId) {
  if (!alive()) return;
  outbox_->remove(clientMessageId);
  change([&](ChatState& next) { merger_.removeEcho(next, clientMessageId); });
}

void ChatNotifier::leave() {
  if (!alive()) return;
  outbox_->flush();
  ChatLoss loss;
  // What is given back stands before the rest: the latest goes first.
  const auto unsent = outbox_->unsent();
  for (auto id = unsent.crbegin(); id != unsent.crend(); ++id) {
    const auto message = changedBy(*id);
    if (!message)
      loss.files += giveBackEcho(*id);
    else if (giveBackChange(*message).isEmpty())
      loss.change = l10n::texts().commonDelete();
  }
  const auto uploads = state().uploads;
  for (auto one = uploads.crbegin(); one != uploads.crend(); ++one) {
    for (const auto& file : one->files) loss.files += file.name;
    giveBack(one->recipientChatId, one->text, one->replyTo);
  }
  change([](ChatState& next) { next.uploads.clear(); });
  tellLoss(loss);
}

void ChatNotifier::tellLoss(const ChatLoss& loss) {
  if (loss != ChatLoss()) change([&](ChatState& next) { next.lost.renew(loss); });
}

void ChatNotifier::giveBack(const std::optional<QString>& peer, const QString& text,
                            const ChatState::Message& replyTo) {
  auto draft = chatDraft(ref(), meetingId_, peer);
  draft.takeBack(text);
  if (!draft.replyTo) draft.replyTo = replyTo;
  keepChatDraft(ref(), meetingId_, peer, draft);
}

QStringList ChatNotifier::giveBackEcho(const QString& clientMessageId) {
  const auto quoted = kit::integerMember(outbox_->newest(clientMessageId)->payload, "replyToId");
  QStringList files;
  state().messages.forEach([&](const auto& one) {
    if (!one->localEcho || one->clientMessageId != clientMessageId) return;
    for (const auto& file : one->attachments) files += file.fileName;
    giveBack(one->recipientChatId, one->content, quoted ? state().find(*quoted) : nullptr);
  });
  discard(clientMessageId);
  return files;
}

QString ChatNotifier::giveBackChange(std::int64_t messageId) {
  const auto& wish = outbox_->newest(changeOf(messageId))->payload;
  const QString text = kit::textMember(wish, "content").value_or(QString());
  outbox_->remove(changeOf(messageId));
  change([&](ChatState& next) {
    merger_.update(next, messageId, [](Message& known) { known.changing = false; });
  });
  const auto message = state().find(messageId);
  if (text.isEmpty() || !message) return text;
  const auto peer = state().peerOf(*message);
  auto draft = chatDraft(ref(), meetingId_, peer);
  if (draft.corrected) {
    draft.takeBack(text);
  } else {
    draft.corrected = message;
    draft.correction = text;
  }
  keepChatDraft(ref(), meetingId_, peer, draft);
  return text;
}

void ChatNotifier::changeMessage(std::int64_t messageId, QStringView action, const QString& text) {
  kit::Json payload{{"messageId", messageId}};
  if (!text.isEmpty()) payload["content"] = text;
  outbox_->add(changeOf(messageId), {destination(action), std::move(payload)});
  change([&](ChatState& next) {
    merger_.update(next, messageId, [](Message& message) { message.changing = true; });
  });
}

QString ChatNotifier::correctedText(const ChatState::Message& message) const {
  const auto* const wish =
      alive() && message->id ? outbox_->newest(changeOf(*message->id)) : nullptr;
  const auto text = wish ? kit::textMember(wish->payload, "content") : std::nullopt;
  return text.value_or(message->content);
}

void ChatNotifier::editMessage(std::int64_t messageId, const QString& text) {
  const QString content = text.trimmed();
  if (!alive() || content.isEmpty()) return;
  // Older ones may not be loaded; the service knows them.
  if (const auto message = state().find(messageId)) {
    if (content == message->content && !message->changing) return;
    if (!whyNotTo(state().peerOf(*message)).isEmpty()) return;
  }
  changeMessage(messageId, u"/edit", content);
}

void ChatNotifier::deleteMessage(std::int64_t messageId) {
  if (alive()) changeMessage(messageId, u"/delete");
}

void ChatNotifier::markRead(std::int64_t messageId) {
  if (messageId <= lastReadSent_ || !alive()) return;
  if (service_->state() != services::WsConnectionState::connected) return;
  if (service_->send({{"lastReadMessageId", messageId}}, destination(u"/read")))
    lastReadSent_ = messageId;
}

void ChatNotifier::markSeen() {
  if (!alive()) return;
  // What the service knows to be read needs no second look.
  const auto mine = state().readers.value(state().myChatId.value_or(QString()));
  const auto known = std::max(lastReadSent_, mine.lastReadMessageId);
  if (const auto last = marks_.seeEnd(state(), known); last > known) markRead(last);
}

kit::Task<> ChatNotifier::togglePin(std::int64_t messageId, bool pinned) {
  const auto kept = self();
  demand(ref(), Act::lead);
  co_await ref()
      .read(data::meetingRepositoryProvider)
      ->pinChatMessage(meetingId_, messageId, pinned, chatToken());
}

kit::Task<> ChatNotifier::toggleBookmark(std::int64_t messageId, bool bookmarked) {
  const auto kept = self();
  const auto mark = [this, messageId](bool on) {
    edits_.next();
    change([&](ChatState& next) {
      merger_.update(next, messageId, [&](Message& message) { message.bookmarked = on; });
    });
  };
  mark(bookmarked);
  const auto repository = ref().read(data::meetingRepositoryProvider);
  std::exception_ptr refusal;
  try {
    co_await repository->bookmarkMessage(meetingId_, messageId, bookmarked, chatToken());
  } catch (...) {
    refusal = std::current_exception();
  }
  edits_.next();
  if (!refusal) co_return;
  mark(!bookmarked);
  std::rethrow_exception(refusal);
}

// Files

kit::Task<> ChatNotifier::sendFiles(QList<OutgoingFile> files, OutgoingMessage message) {
  const auto kept = self();
  const auto peer = message.recipientChatId;
  if (!alive() || files.isEmpty() || !whyNotTo(peer).isEmpty()) co_return;
  const int number = ++lastUpload_;
  change([&](ChatState& next) {
    ChatUploads uploads{number, peer, message.text, message.replyTo, {}};
    for (const auto& file : files) uploads.files += {file.name, file.preview};
    next.uploads += uploads;
  });
  co_await uploads_[peer.value_or(QString())].run(
      [&] { return uploadAll(number, files, message); });
}

bool ChatNotifier::isUploading(int number) const {
  return alive() && std::ranges::any_of(state().uploads, [&](const ChatUploads& one) {
           return one.number == number;
         });
}

kit::Task<> ChatNotifier::uploadAll(int number, QList<OutgoingFile> files,
                                    OutgoingMessage message) {
  const auto kept = self();
  ChatLoss loss;
  Uploaded last;
  for (int i = 0; i < files.size() && isUploading(number); ++i) {
    if (!last.isStuck)
      last = co_await uploadAttachment(repository_, meetingId_, files[i], chatToken());
    if (!isUploading(number)) co_return;
    const auto& draft = last.draft;
    if (draft)
      message.attachments += *draft;
    else
      (last.isTooLarge ? loss.tooLargeFiles : loss.files) += files[i].name;
    change([&](ChatState& next) {
      const auto one = std::ranges::find(next.uploads, number, &ChatUploads::number);
      one->files[i].state = draft ? ChatUpload::done : ChatUpload::failed;
    });
  }
  if (!isUploading(number)) co_return;
  if (!whyNotTo(message.recipientChatId).isEmpty())
    for (const auto& file : std::exchange(message.attachments, {})) loss.files += file.fileName;
  if (message.attachments.isEmpty()) {
    giveBack(message.recipientChatId, message.text, message.replyTo);
  } else {
    const bool pictures =
        std::ranges::all_of(message.attachments, &data::ChatAttachmentDraft::isImage);
    message.contentType = pictures ? u"IMAGE"_s : u"FILE"_s;
    send(std::move(message));
  }
  change([&](ChatState& next) {
    next.uploads.removeIf([&](const ChatUploads& one) { return one.number == number; });
  });
  tellLoss(loss);
}

}  // namespace providers

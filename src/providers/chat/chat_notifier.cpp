#include "providers/chat/chat_notifier.h"

#include "core/errors/api_exception.h"
#include "data/repositories/chat_repository.h"
#include "data/repositories/meeting_repository.h"
#include "providers/chat/chat_people.h"
#include "providers/chat/mentions.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/rights/rights.h"
#include "providers/room_session/room_notifier.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

constexpr std::int64_t firstPage = 200;
constexpr int mostFailures = 3;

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
  historyLimit_ = firstPage;

  // The service may outlive this holder, and calls into it end with the holder's handles.
  const auto weak = std::weak_ptr(std::static_pointer_cast<ChatNotifier>(shared_from_this()));
  outbox_.emplace(
      ref().read(kit::clockProvider),
      Outbox::Events{
          [this](const kit::Json& payload) { return service_->send(payload, destination()); },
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
  const auto room = ref().read(roomNotifierProvider);
  const auto chatId = room.token() ? room.token()->chatParticipantId : std::nullopt;
  if (!chatId || chatId->isEmpty() || chatId == state().myChatId) return;
  change([&](ChatState& next) { Merger::setIdentity(next, *chatId); });
}

// What is on screen

void ChatNotifier::setPanelOpen(bool open) {
  panelOpen_ = open;
  if (open) clearUnread();
}

void ChatNotifier::setActiveConversation(const std::optional<QString>& peer) {
  shownPeer_ = peer;
  if (panelOpen_) clearUnread();
}

void ChatNotifier::clearUnread() {
  if (!alive() || state().unreadFor(shownPeer_) == 0) return;
  change([&](ChatState& next) {
    if (shownPeer_)
      next.unreadByPeer.remove(*shownPeer_);
    else
      next.groupUnread = 0;
  });
}

// History

void ChatNotifier::lineIsUp() {
  syncIdentity();
  upToDate_ = false;
  outbox_->holdBack();
  kit::spawn(catchUp(), u"[chat] catching up"_s);
}

void ChatNotifier::reload() {
  if (alive() && fetches_ == 0) kit::spawn(catchUp(), u"[chat] loading again"_s);
}

// What waits goes out afterwards, for then it is known what the service has already. A service that
// never tells must not keep people from writing.
kit::Task<> ChatNotifier::catchUp() {
  const auto kept = self();
  const auto clock = ref().read(kit::clockProvider);
  ++fetches_;
  change([](ChatState& next) { next.loading = true; });
  bool complete = false;
  try {
    co_await fetchMissing();
    complete = true;
  } catch (...) {
    kit::logWarning(u"Chat history backfill failed: "_s + kit::currentErrorText());
  }
  --fetches_;
  if (!alive()) co_return;
  change([&](ChatState& next) {
    next.loading = fetches_ > 0;
    next.loadFailed = !complete && next.messages.isEmpty();
  });
  if (fetches_ > 0) co_return;
  upToDate_ = complete;
  failures_ = complete ? 0 : failures_ + 1;
  if (complete || failures_ >= mostFailures) outbox_->flush();
  // Between the answer and the first live message one may have slipped through, and changes of
  // older messages are in no list of new ones. Both come with a second look.
  nextLook_ = clock->after(complete ? 2s : 5s, [this, complete] {
    kit::spawn(complete ? lookAgain() : catchUp(), u"[chat] looking again"_s);
  });
}

// The answer may have the oldest of what is missing or the newest: a full page is asked for again,
// larger, until nothing can be left out.
kit::Task<> ChatNotifier::fetchMissing() {
  const auto kept = self();
  const auto session = session_.current();
  const auto since = synced_;
  qsizetype before = -1;
  for (auto limit = firstPage;; limit *= 4) {
    const auto from = since > 0 ? std::optional(since) : std::nullopt;
    const auto history = co_await repository_->getHistory(meetingId_, chatToken(), limit, from);
    if (!alive() || !session.current()) co_return;
    takeHistory(history, hasHistory_ ? History::news : History::older);
    for (const auto& message : history.messages)
      synced_ = std::max(synced_, message.id.value_or(0));
    const bool full = history.sent >= limit;
    if (since == 0) change([&](ChatState& next) { next.hasOlder = full; });
    if (since == 0 || !full || history.sent == before) break;
    before = history.sent;
  }
  hasHistory_ = true;
}

kit::Task<> ChatNotifier::lookAgain() {
  const auto kept = self();
  const auto session = session_.current();
  const auto edits = edits_.current();
  try {
    const auto history = co_await repository_->getHistory(meetingId_, chatToken(), firstPage);
    if (alive() && session.current())
      takeHistory(history, edits.current() ? History::present : History::news);
  } catch (...) {
    kit::logWarning(u"Chat history backfill failed: "_s + kit::currentErrorText());
  }
}

kit::Task<> ChatNotifier::loadOlder() {
  const auto kept = self();
  if (!alive() || !state().hasOlder || loadingOlder_) co_return;
  loadingOlder_ = true;
  const auto session = session_.current();
  const auto limit = 2 * std::max<std::int64_t>(historyLimit_, state().messages.size());
  try {
    const auto history = co_await repository_->getHistory(meetingId_, chatToken(), limit);
    if (alive() && session.current()) {
      const auto before = state().messages.size();
      takeHistory(history, History::older);
      historyLimit_ = limit;
      change([&](ChatState& next) {
        next.hasOlder = history.sent >= limit && next.messages.size() > before;
      });
    }
  } catch (...) {
    kit::logWarning(u"Older chat messages could not be loaded: "_s + kit::currentErrorText());
  }
  loadingOlder_ = false;
}

// `present` is newer than everything known here; what is new in it or in `news` was missed.
void ChatNotifier::takeHistory(const data::ChatHistoryResult& history, History kind) {
  change([&](ChatState& next) {
    for (const auto& message : history.messages) {
      const bool isNew = merger_.merge(next, message);
      if (isNew && kind != History::older) countUnread(next, message);
      if (!isNew && kind == History::present) merger_.renew(next, message);
      settle(message);
    }
    for (const auto& reader : history.readers) Merger::applyReader(next, reader);
  });
}

// Another session of the meeting begins with an empty chat.
void ChatNotifier::startAnew() {
  session_.next();
  synced_ = 0;
  hasHistory_ = false;
  lastReadSent_ = 0;
  seen_.clear();
  historyLimit_ = firstPage;
  change([&](ChatState& next) { merger_.startAnew(next); });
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
    merger_.update(next, *message.id, [&](Message& known) {
      if (pins) {
        known.pinnedAt = message.pinnedAt;
        known.pinnedByName = message.pinnedByName;
      } else {
        // The frame is the same for everybody and knows nobody's bookmarks.
        const bool bookmarked = known.bookmarked;
        known = message;
        known.bookmarked = bookmarked;
      }
    });
  });
}

void ChatNotifier::takeNew(const Message& message) {
  const bool saysNothing = message.content.isEmpty() && !message.hasAttachments();
  if (!message.id && saysNothing && !message.isSystem())
    return kit::logWarning(u"A chat frame without a message"_s);
  change([&](ChatState& next) {
    if (merger_.merge(next, message)) countUnread(next, message);
  });
  settle(message);
  if (upToDate_) synced_ = std::max(synced_, message.id.value_or(0));
}

void ChatNotifier::countUnread(ChatState& next, const Message& message) const {
  const auto peer = next.peerOf(message);
  const bool counts = shouldCountUnread({.shownPeer = shownPeer_,
                                         .messagePeer = peer,
                                         .mine = message.senderChatId == next.myChatId,
                                         .isSystem = message.isSystem(),
                                         .panelOpen = panelOpen_});
  if (counts) ++(peer ? next.unreadByPeer[*peer] : next.groupUnread);
}

// What is written here

void ChatNotifier::settle(const Message& message) {
  if (message.id && message.clientMessageId) outbox_->remove(*message.clientMessageId);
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
    echo.replyTo = {quoted->senderName,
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
  outbox_->add(id, std::move(payload));
}

// The answer may have been lost: the history says whether the message arrived.
kit::Task<> ChatNotifier::findUnanswered(QString clientMessageId) {
  const auto kept = self();
  if (ref().read(webSocketNotifierProvider).isConnected()) co_await lookAgain();
  if (!alive() || !outbox_->contains(clientMessageId)) co_return;
  outbox_->rest(clientMessageId);
  markEcho(clientMessageId, true);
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

QList<data::ChatMessageModel> ChatNotifier::sendLast() {
  if (!alive()) return {};
  outbox_->flush();
  const auto left = outbox_->waiting();
  QList<Message> unsent;
  state().messages.forEach([&](const auto& one) {
    if (one->localEcho && left.contains(one->clientMessageId.value_or(QString()))) unsent += *one;
  });
  for (const auto& id : left) {
    outbox_->rest(id);
    markEcho(id, true);
  }
  return unsent;
}

bool ChatNotifier::editMessage(std::int64_t messageId, const QString& text) {
  const QString content = text.trimmed();
  std::optional<QString> peer;
  state().messages.findLast([&](const Message& message) {
    if (message.id != messageId) return false;
    peer = state().peerOf(message);
    return true;
  });
  return !content.isEmpty() && whyNotTo(peer).isEmpty() &&
         service_->send({{"messageId", messageId}, {"content", content}}, destination(u"/edit"));
}

bool ChatNotifier::deleteMessage(std::int64_t messageId) {
  return service_->send({{"messageId", messageId}}, destination(u"/delete"));
}

void ChatNotifier::markRead(std::int64_t messageId) {
  if (messageId <= lastReadSent_ || !alive()) return;
  if (service_->state() != services::WsConnectionState::connected) return;
  if (service_->send({{"lastReadMessageId", messageId}}, destination(u"/read")))
    lastReadSent_ = messageId;
}

void ChatNotifier::markSeen() {
  if (!alive()) return;
  const auto& chat = state();
  const QString me = chat.myChatId.value_or(QString());
  seen_[shownPeer_.value_or(QString())] = chat.newestId;
  // What the service knows to be read needs no second look.
  const auto known = std::max(lastReadSent_, chat.readers.value(me).lastReadMessageId);
  auto last = chat.newestId;
  chat.messages.findLast([&](const Message& message) {
    if (!message.id) return false;
    const QString conversation = chat.peerOf(message).value_or(QString());
    const bool concerns = message.senderChatId != me && !message.isSystem();
    if (concerns && *message.id > seen_.value(conversation)) last = *message.id - 1;
    return *message.id <= known + 1;
  });
  if (last > known) markRead(last);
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

kit::Task<> ChatNotifier::sendFiles(QList<OutgoingFile> files,
                                    std::optional<QString> recipientChatId) {
  const auto kept = self();
  if (!alive() || files.isEmpty() || !state().uploads.isEmpty()) co_return;
  if (!whyNotTo(recipientChatId).isEmpty()) co_return;
  const auto replyTo = unsent.recipientChatId == recipientChatId ? unsent.replyTo : nullptr;
  change([&](ChatState& next) {
    for (const auto& file : files) next.uploads += {file.name, file.preview};
    next.lostFiles.clear();
    next.tooLargeFiles.clear();
  });
  OutgoingMessage message{.recipientChatId = recipientChatId, .replyTo = replyTo};
  QStringList lost, tooLarge;
  for (int i = 0; i < files.size(); ++i) {
    const auto [draft, isTooLarge] = co_await uploadAttachment(files[i]);
    if (!alive() || state().uploads.isEmpty()) co_return;
    if (draft)
      message.attachments += *draft;
    else
      (isTooLarge ? tooLarge : lost) += files[i].name;
    const auto state = draft ? ChatUpload::done : ChatUpload::failed;
    change([&](ChatState& next) { next.uploads[i].state = state; });
  }
  if (!whyNotTo(recipientChatId).isEmpty()) {
    for (const auto& file : message.attachments) lost += file.fileName;
  } else if (!message.attachments.isEmpty()) {
    const bool pictures =
        std::ranges::all_of(message.attachments, &data::ChatAttachmentDraft::isImage);
    message.contentType = pictures ? u"IMAGE"_s : u"FILE"_s;
    if (unsent.recipientChatId == recipientChatId) message.text = std::exchange(unsent, {}).text;
    send(std::move(message));
  }
  change([&](ChatState& next) {
    next.uploads.clear();
    next.lostFiles = lost;
    next.tooLargeFiles = tooLarge;
  });
}

QStringList ChatNotifier::giveUpFiles() {
  if (!alive()) return {};
  QStringList names;
  for (const auto& upload : state().uploads) names += upload.name;
  change([](ChatState& next) { next.uploads.clear(); });
  return names;
}

kit::Task<ChatNotifier::Uploaded> ChatNotifier::uploadAttachment(OutgoingFile file) {
  const auto kept = self();
  try {
    const QString type = file.mimeType.isEmpty() ? u"application/octet-stream"_s : file.mimeType;
    const auto reply = co_await repository_->uploadAttachment(meetingId_, file.bytes, type,
                                                              file.name, chatToken());
    const auto key = kit::textMember(reply, "objectKey");
    if (!key || key->isEmpty()) co_return {};
    data::ChatAttachmentDraft draft{
        .objectKey = *key,
        .fileName = kit::textMember(reply, "fileName").value_or(file.name),
        .mimeType = kit::textMember(reply, "mimeType").value_or(file.mimeType),
        .sizeBytes = kit::integerMember(reply, "sizeBytes"),
        .width = kit::integerMember(reply, "width"),
        .height = kit::integerMember(reply, "height"),
        .thumbnailKey = kit::textMember(reply, "thumbnailKey"),
        .url = kit::textMember(reply, "url"),
        .downloadUrl = kit::textMember(reply, "downloadUrl")};
    co_return {.draft = std::move(draft)};
  } catch (const core::ApiException& refusal) {
    kit::logWarning(u"Attachment upload failed: "_s + refusal.message());
    co_return {.isTooLarge = refusal.statusCode == 413};
  } catch (...) {
    kit::logWarning(u"Attachment upload failed: "_s + kit::currentErrorText());
  }
  co_return {};
}

}  // namespace providers

#include "providers/chat/chat_notifier.h"

#include "core/utils/server_time.h"
#include "l10n/localization.h"
#include "providers/chat/chat_drafts.h"
#include "providers/chat/chat_people.h"
#include "providers/chat/mentions.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/room_session/room_notifier.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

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

ChatState ChatNotifier::build() {
  const Outbox::Events events{
      .transmit =
          [this, service = ref().read(services::websocketServiceProvider)](const auto& one) {
            return !hasEnded() && service->send(one.payload, one.destination);
          },
      .unanswered =
          [this](const QString& id) {
            kit::spawn(findUnanswered(id), u"[chat] looking for a message"_s);
          }};
  outbox_.emplace(ref().read(kit::clockProvider), events);
  ref().onDispose([this] { outbox_.reset(); });
  return ChatFollower::build();
}

void ChatNotifier::holdBack() { outbox_->holdBack(); }
void ChatNotifier::sendWaiting() { outbox_->flush(); }

void ChatNotifier::settle(const Message& message) {
  if (message.id && message.clientMessageId) outbox_->remove(*message.clientMessageId);
}

// A live frame about the message answers what was sent, whatever became of the text in it.
bool ChatNotifier::settleChange(const Message& now, bool live) {
  const QString id = changeOf(*now.id);
  const auto* const wish = outbox_->newest(id);
  if (!wish) return false;
  const auto text = kit::textMember(wish->payload, "content");
  if (!now.deleted) {
    if (live || text == now.content) outbox_->answered(id);
  } else {
    outbox_->remove(id);
    // Its message has gone meanwhile.
    if (text) giveBack(state().peerOf(now), *text, nullptr);
  }
  return outbox_->contains(id);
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
               .sentAt = core::serverNow(*ref().read(kit::clockProvider)),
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
    Merger::updateEcho(next, clientMessageId, [&](Message& echo) { echo.notSent = notSent; });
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
  change([&](ChatState& next) { Merger::removeEcho(next, clientMessageId); });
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
      last = co_await uploadAttachment(ref().read(data::chatRepositoryProvider), meetingId_,
                                       files[i], ref().read(roomNotifierProvider).chatToken());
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

#include "providers/chat/chat_drafts.h"

#include "kit/state/basics.h"
#include "providers/account/auth_notifier.h"
#include "providers/room_session/missed_end.h"

namespace providers {
namespace {

// By their writer and the meeting.
const kit::Family<kit::Cell<ChatDrafts>, QString, QString> draftsProvider{
    "chatDrafts", ChatDrafts(), kit::Keep::always};

// For whom the last of them was written.
const kit::Family<kit::Cell<std::optional<SessionSign>>, QString, QString> sessionProvider{
    "chatDraftsSession", std::nullopt, kit::Keep::always};

// A guest has nothing to be known by again: the next one finds nothing of his.
const kit::Provider<QString> writerProvider{
    "chatWriter",
    [](kit::Ref ref) {
      const QString account = ref.watch(accountIdProvider);
      return account.isEmpty() ? ref.read(kit::randomProvider)->uuid() : account;
    },
    kit::Keep::session};

}  // namespace

kit::Cell<ChatDrafts> chatDrafts(const kit::state::Reader& values, const QString& meetingId) {
  return draftsProvider(values.read(writerProvider), meetingId);
}

QStringList ChatDraft::unsent() const {
  QStringList texts;
  if (corrected && correction != corrected->content) texts += correction;
  texts += text;
  texts.removeIf([](const QString& one) { return one.trimmed().isEmpty(); });
  return texts;
}

void ChatDraft::endCorrection() {
  const bool isNew = corrected && correction != corrected->content;
  const QString left = isNew ? correction : QString();
  corrected.reset();
  correction.clear();
  takeBack(left);
}

void ChatDraft::takeBack(const QString& unsent) {
  text = text.isEmpty() || unsent.isEmpty() ? unsent + text : unsent + u'\n' + text;
}

ChatDraft chatDraft(const kit::state::Reader& values, const QString& meetingId,
                    const std::optional<QString>& peer) {
  return values.read(chatDrafts(values, meetingId)).value(peer.value_or(QString()));
}

void keepChatDraft(const kit::state::Reader& values, const QString& meetingId,
                   const std::optional<QString>& peer, const ChatDraft& draft) {
  const auto cell = chatDrafts(values, meetingId);
  auto drafts = values.read(cell);
  if (draft == ChatDraft())
    drafts.remove(peer.value_or(QString()));
  else
    drafts[peer.value_or(QString())] = draft;
  values.set(cell, drafts);
  values.set(sessionProvider(values.read(writerProvider), meetingId),
             values.read(ownSessionProvider(meetingId)));
}

kit::Task<> forgetEarlierDrafts(kit::Ref values, QString meetingId,
                                std::optional<QString> chatToken) {
  const auto session = values.read(sessionProvider(values.read(writerProvider), meetingId));
  const auto cell = chatDrafts(values, meetingId);
  const auto earlier = values.read(cell);
  if (!session || earlier.isEmpty()) co_return;
  const bool isOver = co_await hasEnded(values, *session, meetingId, chatToken);
  if (!isOver || !values.alive()) co_return;
  auto drafts = values.read(cell);
  // The message that one of them answers may have gone meanwhile.
  const auto words = [](const ChatDraft& draft) { return draft.unsent().join(u'\n'); };
  for (const auto& [peer, draft] : earlier.asKeyValueRange())
    if (words(drafts.value(peer)) == words(draft)) drafts.remove(peer);
  values.set(cell, drafts);
}

void freeChatDrafts(const kit::state::Reader& values, const QString& meetingId,
                    const ChatState& chat) {
  const auto isGone = [&](const ChatState::Message& message) {
    return message && message->id && !chat.find(*message->id);
  };
  const auto cell = chatDrafts(values, meetingId);
  auto drafts = values.read(cell);
  for (auto& draft : drafts) {
    if (isGone(draft.replyTo)) draft.replyTo.reset();
    if (isGone(draft.corrected)) draft.endCorrection();
  }
  values.set(cell, drafts);
}

bool hasUnsent(const ChatDrafts& drafts, const ChatState& chat, bool isOnline) {
  if (!chat.uploads.isEmpty()) return true;
  if (std::ranges::any_of(drafts, [](const auto& draft) { return !draft.unsent().isEmpty(); }))
    return true;
  // On a line that works the rest arrives.
  return chat.messages.findLast([&](const auto& one) {
    return one.notSent || (!isOnline && (one.localEcho || one.changing));
  }) >= 0;
}

}  // namespace providers

#include "providers/chat/chat_drafts.h"

namespace providers {

const kit::Family<kit::Cell<ChatDrafts>, QString> chatDraftsProvider{"chatDrafts", ChatDrafts()};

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
  return values.read(chatDraftsProvider(meetingId)).value(peer.value_or(QString()));
}

void keepChatDraft(const kit::state::Reader& values, const QString& meetingId,
                   const std::optional<QString>& peer, const ChatDraft& draft) {
  auto drafts = values.read(chatDraftsProvider(meetingId));
  if (draft == ChatDraft())
    drafts.remove(peer.value_or(QString()));
  else
    drafts[peer.value_or(QString())] = draft;
  values.set(chatDraftsProvider(meetingId), drafts);
}

}  // namespace providers

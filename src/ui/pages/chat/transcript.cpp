#include "transcript.h"

#include <QRegularExpression>

#include "kit/text.h"
#include "l10n/dates.h"
#include "l10n/localization.h"
#include "platform/file_hand_over.h"
#include "providers/chat/chat_notifier.h"
#include "providers/chat/mentions.h"
#include "providers/room_session/room_notifier.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

QString bodyOf(const data::ChatMessageModel& message) {
  const auto texts = l10n::texts();
  if (message.deleted) return u'(' + texts.chat_deleted() + u')';
  QString body = providers::mentionsToDisplay(message.content);
  if (body.trimmed().isEmpty() && !message.attachments.isEmpty())
    body = u'[' + texts.chat_attachment() + u']';
  return message.editedAt ? body + u" ("_s + texts.chat_edited() + u')' : body;
}

// Further lines stand deeper than any message begins: they cannot pass for somebody else's.
QString indented(const QString& text) {
  static const QRegularExpression lineEnd(u"\\R"_s);
  return text.trimmed().split(lineEnd).join(u"\n        "_s);
}

QString transcriptLine(const data::ChatMessageModel& message) {
  if (message.isSystem()) return u"— "_s + kit::plainLine(message.content) + u" —"_s;
  const QString time = message.sentAt ? l10n::dateText(*message.sentAt, u"h:mm a"_s) : QString();
  return (message.replyTo ? u"    ↳ "_s : QString()) + u'[' + time + u"] "_s +
         kit::plainLine(message.senderName) + u": "_s + indented(bodyOf(message));
}

}  // namespace

kit::Task<> saveChatTranscript(const kit::Container& container, QString meetingId,
                               MessageFilter filter) {
  const auto provider = providers::chatNotifierProvider(meetingId);
  const auto used = container.keep(provider);
  const auto chat = container.holder(provider);
  const bool isWhole = co_await chat->loadAll();
  if (!chat->alive()) co_return;

  const auto& known = chat->state();
  QList<providers::ChatState::Message> messages;
  known.messages.forEach([&](const auto& message) {
    if (filter.fits(known, *message)) messages += message;
  });
  const auto texts = l10n::texts();
  if (messages.isEmpty())
    co_return showAppToast(isWhole ? texts.chat_noMessages() : texts.chat_saveChatFailed());
  try {
    const auto now = container.read(kit::clockProvider)->now();
    const QString path =
        platform::saveTextFile(chatTranscript(messages, now), chatTranscriptName(now));
    // On a shared screen everybody would see what else is there.
    if (!container.read(providers::roomNotifierProvider).isScreenShareEnabled())
      platform::showFolderOf(path);
    if (isWhole) co_return showSavedToast(path);
    showAppToast(texts.common_savedAs(path) + u'\n' + texts.chat_savedPartial(), 8000);
  } catch (const std::exception&) {
    showAppToast(texts.chat_saveChatFailed());
  }
}

QString chatTranscript(const QList<providers::ChatState::Message>& messages, kit::Instant now) {
  QString text = l10n::texts().room_displayTabChat() + u" — "_s +
                 l10n::dayAndTimeText(now, u"yMMMMd"_s) + u'\n' + QString(40, u'=') + u'\n';
  for (const auto& message : messages) text += transcriptLine(*message) + u'\n';
  return text;
}

QString chatTranscriptName(kit::Instant now) {
  return now.toLocal().toDateTime().toString(u"'chat-'yyyyMMdd-HHmm'.txt'"_s);
}

}  // namespace ui

#include "providers/room_page/chat_notices.h"

#include "kit/state/basics.h"
#include "kit/tasks.h"
#include "kit/text.h"
#include "l10n/localization.h"
#include "providers/chat/chat_notifier.h"
#include "providers/chat/mentions.h"
#include "providers/choices/switches.h"
#include "providers/room_session/attendance.h"
#include "providers/room_view/room_view.h"
#include "services/notifications/notifications.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

constexpr int longestPreview = 140;

QString kindOf(const data::ChatAttachment& file) {
  const auto texts = l10n::texts();
  if (file.isImage()) return texts.chat_photo();
  if (file.isVideo()) return texts.chat_typeVideo();
  return file.isAudio() ? texts.chat_typeAudio() : texts.chat_file();
}

}  // namespace

void ChatNotices::start() {
  follow(chatNotifierProvider(context_.meetingId), [this](const ChatState* before,
                                                          const ChatState& now) {
    if (before && now.lost.number != before->lost.number) tellLoss(now.lost.what);
    // What was there before one came has its badge, and is no news.
    const bool isNews = before && now.newestId > before->newestId &&
                        !(before->loading && before->messages.isEmpty());
    if (!isNews || now.unreadCount() <= before->unreadCount()) return;
    // Something of the user's own may already stand below it.
    const auto newest = now.messages.findLast([&](const data::ChatMessageModel& message) {
      return !message.isSystem() && !message.localEcho && message.senderChatId != now.myChatId;
    });
    if (newest >= 0 && context_.values.read(attendingProvider) &&
        context_.values.read(displayPrefsProvider).showChatPreviews)
      announce(*now.messages.at(newest));
  });
}

void ChatNotices::tellLoss(const ChatLoss& loss) {
  const auto texts = l10n::texts();
  const bool areOthersReading = context_.room().isScreenShareEnabled();
  const auto tell = [&](const QString& what, const QString& lost) {
    if (lost.isEmpty()) return;
    const QString more =
        areOthersReading ? QString() : u": "_s + kit::plainLine(lost, longestPreview);
    context_.screen.queueToast(what + more, 6s);
  };
  tell(texts.chat_uploadFailed(), loss.files.join(u", "_s));
  tell(texts.chat_uploadTooLarge(), loss.tooLargeFiles.join(u", "_s));
  tell(texts.chat_notSent(), mentionsToDisplay(loss.change));
}

void ChatNotices::announce(data::ChatMessageModel message) {
  // Everybody reads along on a shared screen.
  if (message.recipientChatId && context_.room().isScreenShareEnabled()) {
    message.content.clear();
    message.attachments.clear();
  }
  const QString notice = chatNotice(message);
  // The small window lies above everything, where others may read along.
  if (!context_.values.read(pipModeProvider)) context_.screen.showToast(notice, 4s);
  const auto notifications = context_.values.read(services::chatNotificationServiceProvider);
  const auto now = context_.values.read(kit::clockProvider)->monotonic();
  if (!notifications->appHasFocus() && notified_.take(now))
    kit::spawn(notifications->show(context_.meetingId, message.senderName, messagePreview(message)),
               u"[chat] notifying"_s);
}

QString messagePreview(const data::ChatMessageModel& message) {
  const QString text =
      kit::shortened(mentionsToDisplay(message.content).simplified(), longestPreview);
  if (!message.hasAttachments()) return text.isEmpty() ? l10n::texts().chat_newMessages() : text;
  const QString kind = kindOf(message.attachments.first());
  return text.isEmpty() ? kind : kind + u" · "_s + text;
}

QString chatNotice(const data::ChatMessageModel& message) {
  const auto texts = l10n::texts();
  QString sender = message.senderName.isEmpty() ? texts.room_participant() : message.senderName;
  if (message.recipientChatId) sender += u" · "_s + texts.chat_messagePrivately();
  return sender + u": "_s + messagePreview(message);
}

}  // namespace providers

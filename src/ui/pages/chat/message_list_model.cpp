#include "message_list_model.h"

#include <algorithm>

#include "core/utils/avatar_utils.h"
#include "l10n/localization.h"
#include "message_text.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using providers::ChatState;
using providers::MessageLog;
using Message = MessageListModel::Message;

// The same from the local echo on. People choose their own client ids.
QString keyOf(const data::ChatMessageModel& message) {
  return message.clientMessageId ? message.senderChatId + u'/' + *message.clientMessageId
                                 : QString::number(message.id.value_or(0));
}

QVariantMap toMap(const data::ChatAttachment& attachment) {
  QVariantMap map{{u"fileName"_s, attachment.fileName},
                  {u"mimeType"_s, attachment.mimeType.value_or(QString())},
                  {u"url"_s, attachment.url.value_or(QString())},
                  {u"downloadUrl"_s, attachment.downloadUrl.value_or(QString())}};
  if (attachment.id) map[u"id"_s] = QString::number(*attachment.id);
  if (attachment.sizeBytes) map[u"sizeBytes"_s] = static_cast<qlonglong>(*attachment.sizeBytes);
  if (attachment.durationMs) map[u"durationMs"_s] = static_cast<qlonglong>(*attachment.durationMs);
  return map;
}

// Every file has a row of its own, and thousands would stop the window.
QVariantList toList(const QList<data::ChatAttachment>& attachments) {
  constexpr qsizetype mostShown = 200;
  QVariantList list;
  for (const auto& attachment : attachments.first(std::min(attachments.size(), mostShown)))
    list += toMap(attachment);
  return list;
}

QVariant toQuote(const data::ChatMessageModel& message) {
  if (!message.replyTo || message.deleted) return {};
  return QVariantMap{{u"sender"_s, message.replyTo->senderName},
                     {u"line"_s, quotedLine(*message.replyTo)},
                     {u"deleted"_s, message.replyTo->deleted}};
}

QDate localDay(const data::ChatMessageModel& message) {
  return message.sentAt ? message.sentAt->toLocal().toDateTime().date() : QDate();
}

std::int64_t minuteOf(const data::ChatMessageModel& message) {
  return message.sentAt ? message.sentAt->millis() / 60000 : -1;
}

}  // namespace

bool isHiddenSystemEvent(const data::ChatMessageModel& message) {
  static const QStringList hidden{u"PARTICIPANT_JOINED"_s, u"PARTICIPANT_LEFT"_s,
                                  u"MEETING_STARTED"_s, u"MEETING_ENDED"_s};
  return message.isSystem() && hidden.contains(message.eventType.value_or(QString()));
}

bool MessageFilter::fits(const ChatState& chat, const data::ChatMessageModel& message) const {
  if (!events && isHiddenSystemEvent(message)) return false;
  if (bookmarksOnly) return message.bookmarked && !message.deleted;
  return everyPeer || chat.peerOf(message) == peer;
}

MessageListModel::MessageListModel(QObject* parent) : QAbstractListModel(parent) {
  connect(&l10n::Localization::instance(), &l10n::Localization::changed, this,
          [this] { touch(0, messages_.size() - 1); });
}

void MessageListModel::show(const ChatState& chat, const MessageFilter& filter) {
  const ChatState before = std::exchange(chat_, chat);
  const auto count = messages_.size();
  if (std::exchange(filter_, filter) != filter || before.myChatId != chat.myChatId)
    replaceAll();
  else
    applyChange(before.messages);
  if (before.readers != chat.readers) touch(0, messages_.size() - 1, {SeenCount});
  if (messages_.size() != count) Q_EMIT countChanged();
}

void MessageListModel::replaceAll() {
  beginResetModel();
  messages_ = shownIn(chat_.messages, 0, chat_.messages.size());
  endResetModel();
}

QList<Message> MessageListModel::shownIn(const MessageLog& log, qsizetype first,
                                         qsizetype count) const {
  QList<Message> shown;
  log.forEach(first, count, [&](const Message& message) {
    if (filter_.fits(chat_, *message)) shown += message;
  });
  return shown;
}

// Mostly the end of the list changes, so places are counted from there.
void MessageListModel::applyChange(const MessageLog& before) {
  const auto change = MessageLog::between(before, chat_.messages);
  if (change.removed == 0 && change.added == 0) return;
  const auto rest = change.first + change.added;
  const auto behind = shownIn(chat_.messages, rest, chat_.messages.size() - rest).size();
  const auto was = shownIn(before, change.first, change.removed);
  rewrite(messages_.size() - behind - was.size(), was,
          shownIn(chat_.messages, change.first, change.added));
}

// Rows that stay are only updated, so that the reading position stays too.
void MessageListModel::rewrite(qsizetype first, QList<Message> was, const QList<Message>& is) {
  QSet<QString> old, next;
  for (const auto& message : was) old += keyOf(*message);
  for (const auto& message : is) next += keyOf(*message);
  // Row numbers run against the order of the messages.
  const auto row = [this](qsizetype index) {
    return static_cast<int>(messages_.size() - 1 - index);
  };
  const auto remove = [&](qsizetype from, qsizetype count) {
    beginRemoveRows({}, row(from + count - 1), row(from));
    messages_.remove(from, count);
    endRemoveRows();
  };
  const auto insert = [&](qsizetype at, const QList<Message>& added) {
    const int newest = static_cast<int>(messages_.size() - at);
    beginInsertRows({}, newest, newest + static_cast<int>(added.size()) - 1);
    for (qsizetype i = 0; i < added.size(); ++i) messages_.insert(at + i, added[i]);
    endInsertRows();
  };

  qsizetype at = first, end = first + was.size();
  for (qsizetype i = 0; i < is.size(); ++i, ++at) {
    while (at < end && !next.contains(keyOf(*messages_[at]))) {
      remove(at, 1);
      --end;
    }
    const QString key = keyOf(*is[i]);
    if (at < end && keyOf(*messages_[at]) == key) {
      if (std::exchange(messages_[at], is[i]) != is[i]) touch(at, at);
      continue;
    }
    // All new ones that stand together at once.
    auto until = i + 1;
    while (until < is.size() && !old.contains(keyOf(*is[until]))) ++until;
    if (old.contains(key)) {
      // It was further on: it moves.
      until = i + 1;
      for (auto other = at; other < end; ++other) {
        if (keyOf(*messages_[other]) != key) continue;
        remove(other, 1);
        --end;
        break;
      }
    }
    insert(at, is.sliced(i, until - i));
    end += until - i;
    at += until - i - 1;
    i = until - 1;
  }
  if (at < end) remove(at, end - at);
  // Whether a message opens a group depends on the one before it.
  touch(at, at, {Day, OpensGroup});
}

void MessageListModel::touch(qsizetype first, qsizetype last, const QList<int>& roles) {
  if (first < 0 || last < first || last >= messages_.size()) return;
  const auto row = [&](qsizetype at) { return index(static_cast<int>(messages_.size() - 1 - at)); };
  Q_EMIT dataChanged(row(last), row(first), roles);
}

int MessageListModel::rowCount(const QModelIndex& parent) const {
  return parent.isValid() ? 0 : count();
}

QHash<int, QByteArray> MessageListModel::roleNames() const {
  QHash<int, QByteArray> names;
  const auto roles = QMetaEnum::fromType<Role>();
  for (int i = 0; i < roles.keyCount(); ++i) {
    QByteArray name = roles.key(i);
    // Not std::tolower: in Turkish that leaves an "I" as it is.
    name.replace(0, 1, name.first(1).toLower());
    names[roles.value(i)] = name;
  }
  return names;
}

Message MessageListModel::find(const QString& key) const {
  for (auto message = messages_.crbegin(); message != messages_.crend(); ++message)
    if (keyOf(**message) == key) return *message;
  return nullptr;
}

QVariant MessageListModel::data(const QModelIndex& index, int role) const {
  if (!index.isValid()) return {};
  const auto at = messages_.size() - 1 - index.row();
  const auto& message = *messages_[at];
  switch (role) {
    case Key:
      return keyOf(message);
    case IsEvent:
      return message.isSystem();
    case Day:
      return dayAbove(at);
    case OpensGroup:
      return opensGroup(at);
    case Own:
      return isOwn(message);
    case Direct:
      return message.recipientChatId.has_value();
    case SenderName:
      return message.senderName;
    case Initials:
      return core::initialsOf(message.senderName);
    case Time:
      return clockTime(message.sentAt);
    case Body:
      return message.isSystem() ? eventText(message) : message.content.trimmed();
    case Line:
      return message.isSystem() ? eventText(message) : lineOf(message);
    case Deleted:
      return message.deleted;
    case Edited:
      return message.editedAt && !message.deleted;
    case Sending:
      return (message.localEcho && !message.notSent) || message.changing;
    case NotSent:
      return message.notSent;
    case Quote:
      return toQuote(message);
    case Attachments:
      return toList(message.attachments);
    case Link:
      return message.deleted || !message.attachments.isEmpty() ? QString()
                                                               : firstLink(message.content);
    case Stored:
      return message.id.has_value();
    case SeenCount:
      return isOwn(message) && message.id && !message.deleted
                 ? static_cast<int>(readersOf(message).size())
                 : 0;
    case Bookmarked:
      return message.bookmarked && !message.deleted;
    default:
      return {};
  }
}

bool MessageListModel::isOwn(const data::ChatMessageModel& message) const {
  return message.localEcho || (chat_.myChatId && message.senderChatId == *chat_.myChatId);
}

bool MessageListModel::opensGroup(qsizetype index) const {
  const auto& next = *messages_[index];
  if (next.isSystem()) return false;
  if (index == 0 || !dayAbove(index).isEmpty()) return true;
  const auto& previous = *messages_[index - 1];
  return previous.isSystem() || isOwn(previous) != isOwn(next) ||
         (!isOwn(next) && previous.senderChatId != next.senderChatId) ||
         previous.recipientChatId != next.recipientChatId || minuteOf(next) < 0 ||
         minuteOf(previous) != minuteOf(next);
}

void MessageListModel::setToday(QDate day) {
  if (std::exchange(today_, day) != day) touch(0, messages_.size() - 1, {Day});
}

QString MessageListModel::dayAbove(qsizetype index) const {
  const QDate day = localDay(*messages_[index]);
  if (!day.isValid()) return {};
  // Messages without a time stand under the day of those before them.
  for (auto before = index - 1; before >= 0; --before)
    if (const QDate other = localDay(*messages_[before]); other.isValid())
      return other == day ? QString() : dayText(day, today_);
  return dayText(day, today_);
}

QList<data::ChatReader> MessageListModel::readersOf(const data::ChatMessageModel& message) const {
  QList<data::ChatReader> readers;
  for (const auto& reader : chat_.readers)
    if (reader.chatId != chat_.myChatId && reader.lastReadMessageId >= message.id.value_or(0) &&
        (!message.recipientChatId || reader.chatId == *message.recipientChatId))
      readers += reader;
  return readers;
}

}  // namespace ui

#include "data/models/chat.h"

#include "data/record.h"
#include "kit/text.h"

namespace data {
namespace {

// An empty text, and one of marks that nobody sees, says no more than none.
QString lineOr(const QString& text, const QString& otherwise) {
  const QString line = kit::plainLine(text);
  return line.isEmpty() ? otherwise : line;
}

std::optional<ChatReplyPreview> readReply(const kit::Json* value) {
  if (!value || !value->is_object()) return std::nullopt;
  return ChatReplyPreview::fromJson(*value);
}

QStringList readMentions(const kit::Json* value) {
  QStringList mentions;
  if (!value || !value->is_array()) return mentions;
  for (const auto& item : *value)
    mentions += item.is_string() ? item.get<QString>() : kit::toJsonText(item);
  return mentions;
}

using Quoted = ChatReplyPreview;
constexpr Field<Quoted> replyFields[] = {
    field<&Quoted::id>,          field<&Quoted::senderName>, field<&Quoted::content>,
    field<&Quoted::contentType>, field<&Quoted::deleted>,
};

using File = ChatAttachment;
constexpr Field<File> attachmentFields[] = {
    field<&File::id>,
    field<&File::fileName>,
    field<&File::mimeType>,
    count<&File::sizeBytes>,
    unkept<File, std::int64_t>("width"),
    unkept<File, std::int64_t>("height"),
    count<&File::durationMs>,
    field<&File::url>,
    field<&File::downloadUrl>,
    unkept<File, QString>("thumbnailUrl"),
};

using Message = ChatMessageModel;
constexpr Field<Message> messageFields[] = {
    field<&Message::id>,
    field<&Message::meetingUuid>,
    field<&Message::senderChatId>,
    field<&Message::senderName>,
    field<&Message::recipientChatId>,
    field<&Message::content>,
    field<&Message::messageType>.notWritten(),
    field<&Message::contentType>.notWritten(),
    field<&Message::eventType>.notWritten(),
    field<&Message::clientMessageId>,
    serverTime<&Message::editedAt>.notWritten(),
    field<&Message::deleted>.notWritten(),
    readBy<&Message::replyTo, readReply>.notWritten(),
    readBy<&Message::mentions, readMentions>.notWritten(),
    readBy<&Message::attachments, lenientList<ChatAttachment>>.notWritten(),
    serverTime<&Message::sentAt>,
    serverTime<&Message::pinnedAt>.notWritten(),
    field<&Message::pinnedByName>.notWritten(),
    field<&Message::bookmarked>.notWritten(),
    field<&Message::breakoutRoomId>.notWritten(),
};

constexpr Field<ChatReader> readerFields[] = {
    field<&ChatReader::chatId>,
    field<&ChatReader::name>,
    field<&ChatReader::lastReadMessageId>,
};

using Draft = ChatAttachmentDraft;
constexpr Field<Draft> draftFields[] = {
    field<&Draft::objectKey>,    field<&Draft::fileName>, field<&Draft::mimeType>,
    field<&Draft::sizeBytes>,    field<&Draft::width>,    field<&Draft::height>,
    field<&Draft::thumbnailKey>,
};

}  // namespace

ChatReplyPreview ChatReplyPreview::fromJson(const kit::Json& json) {
  auto quoted = readRecord(json, replyFields);
  quoted.senderName = lineOr(quoted.senderName, ChatReplyPreview().senderName);
  return quoted;
}
// Its ending has to be seen, however long the name is.
ChatAttachment ChatAttachment::fromJson(const kit::Json& json) {
  auto file = readRecord(json, attachmentFields);
  file.fileName = kit::plainLine(file.fileName, std::max<int>(1, file.fileName.size()));
  return file;
}
ChatReader ChatReader::fromJson(const kit::Json& json) { return readRecord(json, readerFields); }

ChatMessageModel ChatMessageModel::fromJson(const kit::Json& json) {
  auto message = readRecord(json, messageFields);
  message.senderName = lineOr(message.senderName, ChatMessageModel().senderName);
  if (message.pinnedByName) message.pinnedByName = kit::plainLine(*message.pinnedByName);
  // An empty id is none: it would make one of all messages that have it.
  for (auto* id : {&message.recipientChatId, &message.clientMessageId})
    if (id->has_value() && (*id)->isEmpty()) id->reset();
  return message;
}
kit::Json ChatMessageModel::toJson() const { return writeRecord(*this, messageFields); }

std::optional<QString> ChatMessageModel::peerChatId(const QString& ownChatId) const {
  if (!recipientChatId) return std::nullopt;
  return senderChatId == ownChatId ? recipientChatId : senderChatId;
}

kit::Json ChatAttachmentDraft::toWire() const { return writeRecord(*this, draftFields); }

ChatAttachment ChatAttachmentDraft::toAttachment() const {
  return {.fileName = fileName,
          .mimeType = mimeType,
          .sizeBytes = sizeBytes,
          .url = url,
          .downloadUrl = downloadUrl};
}

}  // namespace data

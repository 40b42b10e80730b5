// Messages of a meeting's chat with all that hangs on them.
#pragma once

#include <optional>

#include "data/wire_value.h"

namespace data {

// The quoted message above an answer.
struct ChatReplyPreview {
  std::optional<std::int64_t> id;
  QString senderName = QStringLiteral("Participant");
  std::optional<QString> content;
  QString contentType = QStringLiteral("TEXT");
  bool deleted = false;

  static ChatReplyPreview fromJson(const kit::Json& json);
  friend bool operator==(const ChatReplyPreview&, const ChatReplyPreview&) = default;
};

struct ChatAttachment {
  std::optional<std::int64_t> id;
  QString fileName = QStringLiteral("file");
  std::optional<QString> mimeType;
  std::optional<std::int64_t> sizeBytes;
  std::optional<std::int64_t> durationMs;
  std::optional<QString> url;
  std::optional<QString> downloadUrl;

  static ChatAttachment fromJson(const kit::Json& json);

  bool isImage() const { return mimeType && mimeType->startsWith("image/"); }
  bool isVideo() const { return mimeType && mimeType->startsWith("video/"); }
  bool isAudio() const { return mimeType && mimeType->startsWith("audio/"); }

  friend bool operator==(const ChatAttachment&, const ChatAttachment&) = default;
};

struct ChatMessageModel {
  std::optional<std::int64_t> id;  // none for a local echo
  QString meetingUuid;
  QString senderChatId;
  QString senderName = QStringLiteral("Participant");
  std::optional<QString> recipientChatId;  // none: to everybody
  QString content;
  QString messageType = QStringLiteral("CHAT");  // or "SYSTEM"
  QString contentType = QStringLiteral("TEXT");  // or "IMAGE", "FILE", "VIDEO", "AUDIO"
  std::optional<QString> eventType;
  std::optional<QString> clientMessageId;  // finds the local echo of the service's copy
  std::optional<kit::Instant> editedAt;
  bool deleted = false;
  std::optional<ChatReplyPreview> replyTo;
  QStringList mentions;  // chat identities
  QList<ChatAttachment> attachments;
  std::optional<kit::Instant> sentAt;
  bool localEcho = false;  // shown before the service's copy arrives; never on the wire
  bool notSent = false;    // a local echo that the service did not take
  bool changing = false;   // a correction or deletion of it is on its way
  std::optional<kit::Instant> pinnedAt;
  std::optional<QString> pinnedByName;
  bool bookmarked = false;
  std::optional<std::int64_t> breakoutRoomId;

  static ChatMessageModel fromJson(const kit::Json& json);
  kit::Json toJson() const;  // the short form: who, to whom, what and when

  bool isSystem() const { return messageType == "SYSTEM"; }
  bool hasAttachments() const { return !attachments.isEmpty(); }
  // The other party of a message between two; none for one to everybody.
  std::optional<QString> peerChatId(const QString& ownChatId) const;

  friend bool operator==(const ChatMessageModel&, const ChatMessageModel&) = default;
};

// Who has read up to which message.
struct ChatReader {
  QString chatId;
  std::optional<QString> name;
  std::int64_t lastReadMessageId = 0;

  static ChatReader fromJson(const kit::Json& json);
  friend bool operator==(const ChatReader&, const ChatReader&) = default;
};

// An uploaded file whose message is not sent yet.
struct ChatAttachmentDraft {
  QString objectKey;  // the service's key of the stored file
  QString fileName;
  QString mimeType;
  std::optional<std::int64_t> sizeBytes;
  std::optional<std::int64_t> width;
  std::optional<std::int64_t> height;
  std::optional<QString> thumbnailKey;
  std::optional<QString> url;
  std::optional<QString> downloadUrl;

  kit::Json toWire() const;             // as part of the message that is sent
  ChatAttachment toAttachment() const;  // as part of its local echo
  bool isImage() const { return mimeType.startsWith("image/"); }

  friend bool operator==(const ChatAttachmentDraft&, const ChatAttachmentDraft&) = default;
};

}  // namespace data

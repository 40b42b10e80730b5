// The stored chat of meetings that are over, and what hangs on messages: access to files, previews
// of links.
#pragma once

#include "data/models/chat.h"
#include "kit/state/async_provider.h"

namespace providers {

using ChatMessages = QList<data::ChatMessageModel>;
// By the meeting's id; for one session also by the session's.
extern const kit::Family<kit::AsyncProvider<ChatMessages>, QString> meetingChatHistoryProvider;
extern const kit::Family<kit::AsyncProvider<ChatMessages>, QString, std::int64_t>
    meetingSessionChatProvider;

struct ChatAttachmentLinks {
  std::optional<QString> viewUrl;
  std::optional<QString> downloadUrl;
  std::optional<QString> thumbnailUrl;
  friend bool operator==(const ChatAttachmentLinks&, const ChatAttachmentLinks&) = default;
};
// Links age: a file that is opened gets new ones each time.
kit::Task<ChatAttachmentLinks> attachmentLinks(const kit::state::Reader& values,
                                               std::int64_t attachment, QString meeting);
// Those of the pictures in sight, by the attachment's and the meeting's id.
extern const kit::Family<kit::AsyncProvider<ChatAttachmentLinks>, std::int64_t, QString>
    chatAttachmentLinksProvider;

struct ChatLinkPreview {
  std::optional<QString> title;
  std::optional<QString> description;
  std::optional<QString> imageUrl;
  std::optional<QString> siteName;
  friend bool operator==(const ChatLinkPreview&, const ChatLinkPreview&) = default;
};
// By the meeting's id and the address; none when there is nothing to show.
extern const kit::Family<kit::AsyncProvider<std::optional<ChatLinkPreview>>, QString, QString>
    chatLinkPreviewProvider;

}  // namespace providers

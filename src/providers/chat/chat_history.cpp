#include "providers/chat/chat_history.h"

#include "data/repositories/chat_repository.h"
#include "data/repositories/meeting_repository.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/room_session/room_notifier.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

using kit::Keep;
using kit::Ref;
using kit::Task;

data::ChatToken roomToken(const kit::state::Reader& values) {
  return values.read(roomNotifierProvider).chatToken();
}

Task<ChatMessages> meetingChat(Ref ref, QString meeting) {
  const auto source = ref.read(data::chatRepositoryProvider);
  const auto history = co_await source->getHistory(meeting, {}, 500);
  co_return history.messages;
}

Task<ChatMessages> sessionChat(Ref ref, QString meeting, std::int64_t session) {
  const auto repository = ref.read(data::meetingRepositoryProvider);
  co_return co_await repository->sessionChat(meeting, session);
}

Task<std::optional<ChatLinkPreview>> linkPreview(Ref ref, QString meeting, QString url) {
  const auto source = ref.read(data::chatRepositoryProvider);
  const auto reply = co_await source->unfurl(meeting, url, roomToken(ref));
  if (!reply) co_return std::nullopt;
  ChatLinkPreview preview{kit::textMember(*reply, "title"), kit::textMember(*reply, "description"),
                          kit::textMember(*reply, "imageUrl"), kit::textMember(*reply, "siteName")};
  if (!preview.title && !preview.description && !preview.imageUrl) co_return std::nullopt;
  co_return preview;
}

}  // namespace

Task<ChatAttachmentLinks> attachmentLinks(const kit::state::Reader& values, std::int64_t attachment,
                                          QString meeting) {
  const auto source = values.read(data::chatRepositoryProvider);
  const QString session = values.read(sessionChatTokenProvider);
  const data::ChatToken token = session.isEmpty() ? roomToken(values) : data::ChatToken(session);
  const auto links = co_await source->getAttachmentLinks(meeting, attachment, token);
  co_return ChatAttachmentLinks{kit::textMember(links, "viewUrl"),
                                kit::textMember(links, "downloadUrl"),
                                kit::textMember(links, "thumbnailUrl")};
}

const kit::Family<kit::AsyncProvider<ChatMessages>, QString> meetingChatHistoryProvider{
    "meetingChatHistory", meetingChat, Keep::whileUsed};
const kit::Family<kit::AsyncProvider<ChatMessages>, QString, std::int64_t>
    meetingSessionChatProvider{"meetingSessionChat", sessionChat, Keep::whileUsed};
const kit::Family<kit::AsyncProvider<ChatAttachmentLinks>, std::int64_t, QString>
    chatAttachmentLinksProvider{"chatAttachmentLinks", attachmentLinks, Keep::whileUsed};
const kit::Family<kit::AsyncProvider<std::optional<ChatLinkPreview>>, QString, QString>
    chatLinkPreviewProvider{"chatLinkPreview", linkPreview, Keep::whileUsed};

}  // namespace providers

#include "providers/room_session/room_news.h"

#include "providers/account/websocket_keep_alive.h"
#include "providers/joining/room_values.h"
#include "providers/realtime/websocket_provider.h"

using namespace Qt::StringLiterals;

namespace providers {

void RoomNews::tell(const RoomState& state) const {
  if (!ref_.alive()) return;
  ref_.set(roomKeepsChannelProvider, state.isConnected());
  ref_.set(recordingActiveProvider, state.isLive() && state.room()->isRecording());
  // The chat goes on while a lost room is brought back.
  if (const auto* const token = state.token(); token && !token->chatToken.value_or(u""_s).isEmpty())
    ref_.set(sessionChatTokenProvider, *token->chatToken);
  else if (state.isDisconnected())
    ref_.set(sessionChatTokenProvider, QString());
}

void RoomNews::tellPlace(OwnPlace place) const {
  if (ref_.alive()) ref_.set(ownPlaceProvider, std::move(place));
}

const kit::Provider<std::shared_ptr<RoomNews>> roomNewsProvider{
    "roomNews", [](kit::Ref ref) { return std::make_shared<RoomNews>(std::move(ref)); }};

}  // namespace providers

#include "providers/room_session/room_news.h"

#include "providers/account/websocket_keep_alive.h"
#include "providers/joining/room_values.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/rights/person_facts.h"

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

void RoomNews::tellPlace(const QString& meetingId, const media::Participant& me,
                         const data::LiveKitTokenResponse& token, bool isEntered) const {
  // What the service has left out, the media room knows.
  const auto told = [](const std::optional<QString>& id, const QString& otherwise) {
    return id.value_or(QString()).isEmpty() ? otherwise : *id;
  };
  if (ref_.alive())
    ref_.set(ownPlaceProvider, {.meetingId = meetingId,
                                .isEntered = isEntered,
                                .isHost = token.host,
                                .canonicalId = told(token.chatParticipantId, chatIdOf(me)),
                                .self = {.identity = told(token.participantId, me.identity),
                                         .metadata = me.metadata,
                                         .permissions = me.permissions}});
}

void RoomNews::tellLeave() const {
  if (ref_.alive()) ref_.set(ownPlaceProvider, {});
}

const kit::Provider<std::shared_ptr<RoomNews>> roomNewsProvider{
    "roomNews", [](kit::Ref ref) { return std::make_shared<RoomNews>(std::move(ref)); }};

}  // namespace providers

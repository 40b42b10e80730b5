#include "data/models/livekit_token.h"

#include "data/record.h"

namespace data {
namespace {

using Q = LiveKitTokenRequest;
constexpr Field<Q> requestFields[] = {
    field<&Q::participantName>,
    field<&Q::participantEmail>.notWritten(),
    field<&Q::meetingPassword>.secret(),
    field<&Q::guestParticipantId>,
    field<&Q::deviceId>,
    field<&Q::deviceLabel>,
    field<&Q::takeover>,
};

using R = LiveKitTokenResponse;
constexpr Field<R> responseFields[] = {
    required<&R::accessToken>.secret(),
    required<&R::wsUrl>,
    required<&R::roomName>,
    field<&R::participantName>,
    field<&R::participantId>,
    field<&R::host>,
    field<&R::expiresAt>,
    field<&R::chatParticipantId>,
    field<&R::chatToken>.secret(),
    field<&R::sessionEndsInSeconds>,
    field<&R::sessionEndReason>,
};

}  // namespace

kit::Json LiveKitTokenRequest::toJson() const { return writeRecord(*this, requestFields); }
QString LiveKitTokenRequest::toText() const { return recordText(*this, requestFields); }

LiveKitTokenResponse LiveKitTokenResponse::fromJson(const kit::Json& json) {
  return readRecord(json, responseFields);
}
kit::Json LiveKitTokenResponse::toJson() const { return writeRecord(*this, responseFields); }
QString LiveKitTokenResponse::toText() const { return recordText(*this, responseFields); }

}  // namespace data

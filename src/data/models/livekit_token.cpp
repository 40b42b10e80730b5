#include "data/models/livekit_token.h"

#include "data/record.h"

namespace data {
namespace {

using TokenRequest = LiveKitTokenRequest;
constexpr Field<TokenRequest> tokenRequestFields[] = {
    field<&TokenRequest::participantName>,
    field<&TokenRequest::participantEmail>.notWritten(),
    field<&TokenRequest::meetingPassword>.secret(),
    field<&TokenRequest::guestParticipantId>,
    field<&TokenRequest::deviceId>,
    field<&TokenRequest::deviceLabel>,
    field<&TokenRequest::takeover>,
};

using TokenReply = LiveKitTokenResponse;
constexpr Field<TokenReply> tokenReplyFields[] = {
    required<&TokenReply::accessToken>.secret(),
    required<&TokenReply::wsUrl>,
    required<&TokenReply::roomName>,
    field<&TokenReply::participantName>,
    field<&TokenReply::participantId>,
    field<&TokenReply::host>,
    field<&TokenReply::expiresAt>,
    field<&TokenReply::chatParticipantId>,
    field<&TokenReply::chatToken>.secret(),
    count<&TokenReply::sessionEndsInSeconds>,
    field<&TokenReply::sessionEndReason>,
};

}  // namespace

kit::Json LiveKitTokenRequest::toJson() const { return writeRecord(*this, tokenRequestFields); }
QString LiveKitTokenRequest::toText() const { return recordText(*this, tokenRequestFields); }

LiveKitTokenResponse LiveKitTokenResponse::fromJson(const kit::Json& json) {
  return readRecord(json, tokenReplyFields);
}
kit::Json LiveKitTokenResponse::toJson() const { return writeRecord(*this, tokenReplyFields); }
QString LiveKitTokenResponse::toText() const { return recordText(*this, tokenReplyFields); }

}  // namespace data

/*
 * Gets the token for a meeting's LiveKit room and checks a passcode, each with one POST through
 * the shared client. The token reply goes to readToken, which finds the token object or throws a
 * Failure; the passcode check yields only completion or failure.
 */
#include "data/datasources/livekit_remote_datasource.h"

#include "data/failure.h"

using namespace Qt::StringLiterals;

namespace data {
namespace {

LiveKitTokenResponse readToken(const kit::Json& reply) {
  if (reply.is_null()) throw Failure(u"Empty LiveKit token response"_s);
  // A wrapper counts only when it holds an object. A reply whose "token" is a plain string falls
  // through to the check of the bare reply.
  for (const auto* wrapper : {"token", "data"})
    if (const auto& inner = memberOf(reply, wrapper); inner.is_object())
      return LiveKitTokenResponse::fromJson(inner);
  // Either key is enough to go on; only a reply with neither is refused here.
  if (!kit::member(reply, "accessToken") && !kit::member(reply, "wsUrl"))
    throw Failure(u"Invalid LiveKit token response"_s);
  return LiveKitTokenResponse::fromJson(reply);
}

}  // namespace

kit::Task<LiveKitTokenResponse> LiveKitRemoteDatasource::generateToken(
    const QString& meetingId, const LiveKitTokenRequest& request, const ChatToken& chatToken) {
  return reading(client_->post(core::ApiEndpoints::livekitToken(meetingId), request.toJson(), {},
                               chatTokenHeader(chatToken)),
                 readToken);
}

kit::Task<> LiveKitRemoteDatasource::verifyPasscode(const QString& meetingId,
                                                    const QString& passcode) {
  return finishing(client_->post<QString>(core::ApiEndpoints::livekitVerifyPasscode(meetingId),
                                          kit::Json{{"meetingPassword", passcode}}));
}

const kit::Provider<std::shared_ptr<LiveKitRemoteDatasource>> liveKitRemoteDatasourceProvider{
    "liveKitRemoteDatasource", [](kit::Ref ref) {
      return std::make_shared<LiveKitRemoteDatasource>(ref.read(core::apiClientProvider));
    }};

}  // namespace data

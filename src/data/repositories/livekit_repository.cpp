#include "data/repositories/livekit_repository.h"

#include "data/repositories/refusals.h"

using namespace Qt::StringLiterals;

namespace data {
namespace {

constexpr StatusText tokenTexts[] = {
    {400, core::Trouble::badTokenRequest}, {401, core::Trouble::signedOut, true},
    {402, core::Trouble::notInPlan},       {403, core::Trouble::accessDenied},
    {404, core::Trouble::notFound},        {409, core::Trouble::notReady},
    {500, core::Trouble::server, true},    {502, core::Trouble::server, true},
    {503, core::Trouble::server, true},
};

// Why the meeting cannot be entered in its present state; none when the service's text says it.
std::optional<QString> conflictCode(const core::ApiException& error) {
  const auto data = error.data.value_or(kit::Json());
  const auto reason = serviceText(error).value_or(QString());
  if (reason == u"already_joined")
    return u"already_joined|"_s + kit::textMember(data, "deviceLabel").value_or(u"unknown"_s) +
           u'|' + kit::textMember(data, "joinedAt").value_or(QString());
  if (reason == u"not_in_schedule") {
    const auto next = kit::textMember(data, "nextOccurrence");
    return next ? reason + u'|' + *next : reason;
  }
  if (reason == u"meeting_link_expired") return reason;
  if (reason.startsWith(u"Meeting is not currently active") ||
      reason.contains(u"has not been created yet"))
    return u"meeting_not_started"_s;
  return std::nullopt;
}

std::optional<QString> refusalCode(const core::ApiException& error) {
  const auto message = error.message();
  switch (error.statusCode.value_or(0)) {
    case 403:
      if (kit::boolMember(error.data.value_or(kit::Json()), "waitingRoom").value_or(false) ||
          message.contains(u"waiting_room_required"))
        return u"waiting_room_required"_s;
      if (message.contains(u"meeting password", Qt::CaseInsensitive)) return u"passcode_required"_s;
      return std::nullopt;
    case 404:
      // Without a word of the service something on the way to it has answered.
      return serviceText(error) ? std::optional(u"meeting_link_expired"_s) : std::nullopt;
    case 409:
      return conflictCode(error);
    case 429:
      if (message.contains(u"password", Qt::CaseInsensitive)) return u"passcode_locked_out"_s;
      return std::nullopt;
    default:
      return std::nullopt;
  }
}

LiveKitTokenResponse readToken(const kit::Json& reply) {
  if (reply.is_null()) throw Failure(u"Empty LiveKit token response"_s);
  for (const auto* wrapper : {"token", "data"})
    if (const auto& inner = memberOf(reply, wrapper); inner.is_object())
      return LiveKitTokenResponse::fromJson(inner);
  if (!kit::member(reply, "accessToken") && !kit::member(reply, "wsUrl"))
    throw Failure(u"Invalid LiveKit token response"_s);
  return LiveKitTokenResponse::fromJson(reply);
}

}  // namespace

kit::Task<LiveKitTokenResponse> LiveKitRepository::generateToken(QString meetingId,
                                                                 RoomEntry entry) {
  const LiveKitTokenRequest request{.participantName = entry.participantName,
                                    .meetingPassword = entry.meetingPassword,
                                    .guestParticipantId = entry.guestParticipantId,
                                    .deviceId = entry.deviceId,
                                    // The service knows desktops by this one word.
                                    .deviceLabel = u"windows"_s,
                                    .takeover = entry.takeover};
  try {
    co_return co_await reading(
        client_->post(core::ApiEndpoints::livekitToken(meetingId), request.toJson(), {},
                      chatTokenHeader(entry.chatToken)),
        readToken);
  } catch (const core::ApiException& error) {
    const auto code = refusalCode(error);
    throw Failure(code ? *code
                       : refusalText(error, tokenTexts, "Failed to generate LiveKit access token"));
  } catch (const std::exception&) {
    std::throw_with_nested(
        Failure(u"Unexpected error while generating LiveKit token: "_s + unexpectedErrorText()));
  }
}

kit::Task<PasscodeCheck> LiveKitRepository::verifyPasscode(QString meetingId, QString passcode) {
  try {
    const kit::Json body{{"meetingPassword", passcode}};
    co_await client_->post<QString>(core::ApiEndpoints::livekitVerifyPasscode(meetingId), body);
  } catch (const core::ApiException& error) {
    if (error.statusCode == 403) co_return PasscodeCheck::incorrect;
    if (error.statusCode == 429) co_return PasscodeCheck::lockedOut;
  } catch (const std::exception&) {
  }
  co_return PasscodeCheck::ok;
}

const kit::Provider<std::shared_ptr<LiveKitRepository>> liveKitRepositoryProvider{
    "liveKitRepository", [](kit::Ref ref) {
      return std::make_shared<LiveKitRepository>(ref.read(core::apiClientProvider));
    }};

}  // namespace data

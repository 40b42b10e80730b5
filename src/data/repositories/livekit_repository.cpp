#include "data/repositories/livekit_repository.h"

#include "core/utils/server_time.h"
#include "data/repositories/refusals.h"
#include "kit/text.h"

using namespace Qt::StringLiterals;

namespace data {
namespace {

// Where the service has no word for it, it has a sentence.
std::optional<RoomEnd::Reason> reasonInSentence(int status, const QString& words) {
  using enum RoomEnd::Reason;
  const auto says = [&](QStringView part) { return words.contains(part, Qt::CaseInsensitive); };
  if (status == 403 && says(u"meeting password")) return passcodeNeeded;
  if (status == 429 && says(u"password")) return lockedOut;
  if (status == 409 && (says(u"is not currently active") || says(u"has not been created yet")))
    return notStarted;
  return std::nullopt;
}

// What the service means. Whoever speaks in another way is something between us and the service,
// which tells nothing of the meeting.
RoomEnd endIn(const core::ApiException& error) {
  using enum RoomEnd::Reason;
  const int status = error.statusCode.value_or(0);
  if (status < 400 || status >= 500) return {.reason = noAnswer};
  const auto body = error.data.value_or(kit::Json());
  if (kit::boolMember(body, "waitingRoom").value_or(false)) return {.reason = waitingRoom};
  if (const auto limit = core::PlanLimitRefusal::fromResponse(body); limit && status == 402)
    return {.reason = limit->metricKey == u"meeting.participants.max" ? full : planLimit,
            .limit = limit};
  const auto words =
      serviceText(error).value_or(kit::member(body, "errors") ? error.message() : QString());
  auto reason = reasonIn(words);
  if (!reason) reason = reasonInSentence(status, words);
  if (!reason) {
    const bool speaks = body.is_object() && !words.isEmpty();
    return speaks ? RoomEnd{.reason = refused, .words = kit::plainLine(words)}
                  : RoomEnd{.reason = noAnswer};
  }
  const auto time = [&](const char* name) {
    return core::parseServerTime(kit::textMember(body, name).value_or(QString()));
  };
  if (*reason == joinedElsewhere)
    return {.reason = joinedElsewhere,
            .device = kit::textMember(body, "deviceLabel").value_or(QString()),
            .time = time("joinedAt")};
  if (*reason == notOpenNow) return {.reason = notOpenNow, .time = time("nextOccurrence")};
  return {.reason = *reason};
}

LiveKitTokenResponse readToken(const kit::Json& reply) {
  if (reply.is_null()) throw RecordError("Empty LiveKit token response");
  for (const auto* wrapper : {"token", "data"})
    if (const auto& inner = memberOf(reply, wrapper); inner.is_object())
      return LiveKitTokenResponse::fromJson(inner);
  if (!kit::member(reply, "accessToken") && !kit::member(reply, "wsUrl"))
    throw RecordError("Invalid LiveKit token response");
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
    throw EntryRefusal(endIn(error), error.message());
  } catch (const std::exception&) {
    throw EntryRefusal({.reason = RoomEnd::Reason::noAnswer}, kit::currentErrorText());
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

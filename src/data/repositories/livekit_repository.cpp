#include "data/repositories/livekit_repository.h"

#include <algorithm>

#include "core/utils/server_time.h"
#include "data/repositories/refusals.h"
#include "kit/text.h"

using namespace Qt::StringLiterals;

namespace data {
namespace {

// Some refusals are known by their sentences alone.
const core::Headers inEnglish{{u"Accept-Language"_s, u"en"_s}};

// Where the service has no word for it, it has a sentence.
std::optional<RoomEnd::Reason> reasonInSentence(int status, const QString& words) {
  using enum RoomEnd::Reason;
  const auto says = [&](QStringView part) { return words.contains(part, Qt::CaseInsensitive); };
  if (status == 403 && says(u"meeting password")) return passcodeNeeded;
  if (status == 429 && says(u"password")) return lockedOut;
  // Too many calls of a whole office: a moment later there is room for this one.
  if (status == 429 && (words.isEmpty() || says(u"requests") || says(u"rate limit")))
    return noAnswer;
  if (status == 409 && (says(u"is not currently active") || says(u"has not been created yet")))
    return notStarted;
  return std::nullopt;
}

// For those who are refused without a word.
constexpr std::pair<int, QStringView> ownWords[] = {
    {400, u"Invalid token request."},     {401, u"You are not authorized. Please log in again."},
    {402, u"Not included in your plan."}, {403, u"Access denied."},
    {404, u"Meeting not found."},         {409, u"Meeting is not ready to start."},
};

QString ownWordsFor(int status) {
  const auto* const found =
      std::ranges::find(ownWords, status, &std::pair<int, QStringView>::first);
  return found == std::end(ownWords) ? u"Failed to generate LiveKit access token"_s
                                     : found->second.toString();
}

// What the service means.
RoomEnd endIn(const core::ApiException& error) {
  using enum RoomEnd::Reason;
  const int status = error.statusCode.value_or(500);
  if (status >= 500 || isPage(error)) return {.reason = noAnswer};
  const auto body = error.data.value_or(kit::Json());
  if (kit::boolMember(body, "waitingRoom").value_or(false)) return {.reason = waitingRoom};
  if (const auto limit = core::PlanLimitRefusal::fromResponse(body); limit && status == 402) {
    // The plan that is full is the host's.
    if (limit->metricKey == u"meeting.participants.max") return {.reason = full};
    return {.reason = planLimit, .limit = limit};
  }
  const auto words =
      serviceText(error).value_or(kit::member(body, "errors") ? error.message() : QString());
  auto reason = reasonIn(words);
  if (!reason) reason = reasonInSentence(status, words);
  if (!reason) {
    const bool speaks = !words.isEmpty() && status != 401;
    return {.reason = refused, .words = speaks ? kit::plainLine(words) : ownWordsFor(status)};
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
  const auto headers = chatTokenHeader(entry.chatToken) + inEnglish;
  try {
    co_return co_await reading(
        client_->post(core::ApiEndpoints::livekitToken(meetingId), request.toJson(), {}, headers),
        readToken);
  } catch (const core::ApiException& error) {
    const bool isOld = error.statusCode == 401 && !entry.chatToken.value_or(QString()).isEmpty();
    if (!isOld) throw EntryRefusal(endIn(error), error.message());
  } catch (const std::exception&) {
    throw EntryRefusal({.reason = RoomEnd::Reason::noAnswer}, kit::currentErrorText());
  }
  // A guest's proof of an earlier visit has run out: he comes as if for the first time.
  entry.chatToken.reset();
  co_return co_await generateToken(meetingId, entry);
}

kit::Task<CheckedPasscode> LiveKitRepository::verifyPasscode(QString meetingId, QString typed) {
  const QString usual = kit::usualDigits(typed);
  const auto check = co_await tryPasscode(meetingId, usual);
  if (check != PasscodeCheck::incorrect || usual == typed) co_return CheckedPasscode{check, usual};
  // Whoever has set it may have typed such digits, too.
  const auto again = co_await tryPasscode(meetingId, typed);
  co_return CheckedPasscode{again, typed};
}

kit::Task<PasscodeCheck> LiveKitRepository::tryPasscode(QString meetingId, QString passcode) {
  try {
    const kit::Json body{{"meetingPassword", passcode}};
    co_await client_->post<QString>(core::ApiEndpoints::livekitVerifyPasscode(meetingId), body, {},
                                    inEnglish);
  } catch (const core::ApiException& error) {
    if (error.statusCode == 403 || error.statusCode == 200) co_return PasscodeCheck::incorrect;
    // Without a word it means wrong passcodes.
    const auto words = isPage(error) ? QString() : serviceText(error).value_or(u"password"_s);
    if (error.statusCode == 429 && reasonInSentence(429, words) != RoomEnd::Reason::noAnswer)
      co_return PasscodeCheck::lockedOut;
  } catch (const std::exception&) {
  }
  co_return PasscodeCheck::ok;
}

const kit::Provider<std::shared_ptr<LiveKitRepository>> liveKitRepositoryProvider{
    "liveKitRepository", [](kit::Ref ref) {
      return std::make_shared<LiveKitRepository>(ref.read(core::apiClientProvider));
    }};

}  // namespace data

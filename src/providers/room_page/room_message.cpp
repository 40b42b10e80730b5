#include "providers/room_page/room_message.h"

#include "providers/room_session/end_rules.h"

using namespace Qt::StringLiterals;

namespace providers {

using Kind = RoomMessage::Kind;

namespace {

std::optional<RoomMessage> recovering(const l10n::AppLocalizations& texts,
                                      const RoomReconnectStatus& status, bool wasInside) {
  const int seconds =
      static_cast<int>(std::chrono::duration_cast<std::chrono::seconds>(status.remaining).count());
  if (status.phase == RoomReconnectPhase::waitingForNetwork)
    return RoomMessage{Kind::offline, texts.room_waitingForNetworkTitle(),
                       texts.room_waitingForNetworkBody(seconds), true};
  if (status.phase != RoomReconnectPhase::reconnecting) return std::nullopt;
  if (!wasInside)
    return RoomMessage{Kind::reconnecting, texts.room_joiningRoom(),
                       texts.meeting_serviceUnreachable(), true};
  return RoomMessage{Kind::reconnecting, texts.room_reconnecting(),
                     texts.room_reconnectingBody(seconds), true};
}

// Empty when the meeting's host has ended it.
QString serviceReasonText(const l10n::AppLocalizations& texts, const data::RoomEnd& end,
                          const std::optional<MeetingEndReason>& reason) {
  const bool isByHost = reason.value_or(MeetingEndReason::byHost) == MeetingEndReason::byHost;
  if (isByHost || end.reason != data::RoomEnd::Reason::ended) return {};
  return reason == MeetingEndReason::hostAlone ? texts.room_meetingEndedNoOneJoined()
                                               : texts.room_meetingEndedTimeUp();
}

}  // namespace

RoomMessage roomMessage(const l10n::AppLocalizations& texts, const RoomState& room,
                        const RoomReconnectStatus& reconnect,
                        const std::optional<MeetingEndReason>& endReason, bool wasInside) {
  const auto* const end = room.end();
  const bool isOver = end && ruleOf(*end).tryAgain == TryAgain::never;
  if (const auto message = recovering(texts, reconnect, wasInside); message && !isOver)
    return *message;
  if (room.isLive()) return {};
  if (room.isConnecting())
    return {Kind::joining, texts.room_joiningRoom(), texts.room_settingUpAv()};
  if (!end)
    return {Kind::lost, texts.room_disconnectedTitle(), texts.room_connectionInactive(), true,
            true};
  const auto& rule = ruleOf(*end);
  const bool isLeaving = rule.onPage == OnPage::leave;
  const QString why = serviceReasonText(texts, *end, endReason);
  return {isLeaving ? Kind::ended : Kind::lost, (texts.*rule.title)(),
          why.isEmpty() ? endText(texts, *end) : why, rule.tryAgain != TryAgain::never, !isLeaving};
}

QString farewellText(const l10n::AppLocalizations& texts, const data::RoomEnd& end,
                     const std::optional<MeetingEndReason>& endReason) {
  const QString why = serviceReasonText(texts, end, endReason);
  if (!why.isEmpty()) return why;
  const auto farewell = ruleOf(end).farewell;
  return farewell ? (texts.*farewell)() : endText(texts, end);
}

QString endingText(const l10n::AppLocalizations& texts, const RoomEvents::Ending& ending) {
  if (ending.secondsLeft > 60) return {};
  const QString time =
      u"%1:%2"_s.arg(ending.secondsLeft / 60).arg(ending.secondsLeft % 60, 2, 10, QChar(u'0'));
  const QString text = texts.room_endingCountdown(time);
  if (ending.reason == u"HOST_ALONE") return text + u" · "_s + texts.room_endingReasonHostAlone();
  if (ending.reason == u"DURATION" || ending.reason == u"DURATION_EXPIRED")
    return text + u" · "_s + texts.room_endingReasonDuration();
  return text;
}

}  // namespace providers

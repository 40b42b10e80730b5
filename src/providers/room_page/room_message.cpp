#include "providers/room_page/room_message.h"

#include "core/errors/error_texts.h"
#include "kit/log.h"

using namespace Qt::StringLiterals;

namespace providers {

using Kind = RoomMessage::Kind;

namespace {

bool isTerminal(const QString& error) {
  for (const auto* code :
       {u"meeting_link_expired", u"meeting_not_started", u"not_in_schedule", u"plan_limit"})
    if (error.startsWith(code)) return true;
  return false;
}

QString errorText(const l10n::AppLocalizations& texts, const QString& error) {
  if (error.startsWith(u"already_joined")) return texts.room_alreadyJoinedElsewhere();
  if (const auto refusal = core::PlanLimitRefusal::tryParse(error))
    return core::planLimitMessage(texts, *refusal);
  if (error.startsWith(u"meeting_link_expired")) return texts.room_linkExpired();
  if (error.startsWith(u"meeting_not_started")) return texts.meeting_notStartedYet();
  if (error.startsWith(u"not_in_schedule")) return texts.room_roomNotOpenYet();
  if (error == u"duplicate_meeting_session") return texts.room_openedAnotherDevice();
  if (error == u"meeting_not_secure") return texts.room_connectionNotSecure();
  if (error != u"meeting_connect_failed" && !error.isEmpty())
    kit::logDebug(u"[room-error] unmapped: "_s + error);
  return texts.room_connectionInterrupted();
}

std::optional<RoomMessage> recovering(const l10n::AppLocalizations& texts,
                                      const RoomReconnectStatus& status) {
  const int seconds =
      static_cast<int>(std::chrono::duration_cast<std::chrono::seconds>(status.remaining).count());
  if (status.phase == RoomReconnectPhase::waitingForNetwork)
    return RoomMessage{Kind::offline, texts.room_waitingForNetworkTitle(),
                       texts.room_waitingForNetworkBody(seconds), true};
  if (status.phase == RoomReconnectPhase::reconnecting)
    return RoomMessage{Kind::reconnecting, texts.room_reconnecting(),
                       texts.room_reconnectingBody(seconds), true};
  return std::nullopt;
}

}  // namespace

RoomMessage roomMessage(const l10n::AppLocalizations& texts, const RoomState& room,
                        const RoomReconnectStatus& reconnect,
                        const std::optional<MeetingEndReason>& endReason) {
  const QString& error = room.errorMessage();
  if (error == u"meeting_ended_by_host")
    return {Kind::ended, texts.room_meetingEndedTitle(),
            endReason ? meetingEndedMessage(texts, endReason) : texts.room_hostEndedMeeting()};
  if (error == u"removed_from_meeting_by_host")
    return {Kind::ended, texts.room_removedTitle(), texts.room_removedBody()};
  if (isTerminal(error))
    return {Kind::refused, texts.room_cantJoinTitle(), errorText(texts, error), false, true};
  if (const auto message = recovering(texts, reconnect)) return *message;
  if (room.isLive()) return {};
  if (room.isConnecting())
    return {Kind::joining, texts.room_joiningRoom(), texts.room_settingUpAv()};
  if (!room.isError())
    return {Kind::lost, texts.room_disconnectedTitle(), texts.room_connectionInactive(), true,
            true};
  return {Kind::lost, texts.room_disconnectedTitle(), errorText(texts, error),
          !error.startsWith(u"already_joined"), true};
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

QString meetingEndedMessage(const l10n::AppLocalizations& texts,
                            const std::optional<MeetingEndReason>& reason) {
  if (!reason) return texts.room_meetingEndedByHostSnack();
  return reason == MeetingEndReason::hostAlone ? texts.room_meetingEndedNoOneJoined()
                                               : texts.room_meetingEndedTimeUp();
}

}  // namespace providers

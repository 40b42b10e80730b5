#include "providers/room_session/end_rules.h"

#include <algorithm>

#include "core/errors/error_texts.h"
#include "core/errors/trouble.h"
#include "l10n/dates.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

using Texts = l10n::AppLocalizations;
using enum data::RoomEnd::Reason;
using enum TryAgain;

constexpr EndRule rules[] = {
    {waitingRoom, never, OnPage::wait, &Texts::waitingTitle, &Texts::waitingSubtitle},
    {notStarted, never, OnPage::wait, &Texts::meeting_notStartedTitle,
     &Texts::meeting_notStartedWaitSub},
    {passcodeNeeded, never, OnPage::askPasscode, &Texts::room_cantJoinTitle,
     &Texts::meeting_passwordRequired},
    {joinedElsewhere, never, OnPage::askTakeover, &Texts::room_cantJoinTitle,
     &Texts::room_alreadyJoinedElsewhere},
    {accountNeeded, never, OnPage::signIn, &Texts::room_cantJoinTitle,
     &Texts::waiting_signInRequiredSubtitle},

    {lockedOut, never, OnPage::leave, &Texts::room_cantJoinTitle,
     &Texts::meeting_passwordLockedOut},
    {notOpenNow, never, OnPage::leave, &Texts::room_cantJoinTitle, &Texts::room_roomNotOpenYet},
    {linkExpired, never, OnPage::leave, &Texts::room_cantJoinTitle, &Texts::room_linkExpired},
    {ended, never, OnPage::leave, &Texts::room_meetingEndedTitle, &Texts::room_hostEndedMeeting,
     &Texts::room_meetingEndedByHostSnack},
    {removed, never, OnPage::leave, &Texts::room_removedTitle, &Texts::room_removedBody,
     &Texts::room_removedByHostSnack},

    {planLimit, never, OnPage::stay, &Texts::room_cantJoinTitle, &Texts::planLimit_title},
    {full, byHand, OnPage::stay, &Texts::room_cantJoinTitle, &Texts::room_meetingFull},
    {refused, ifWasInside, OnPage::stay, &Texts::room_cantJoinTitle, &Texts::home_actionFailed},
    {noMediaLibrary, byHand, OnPage::stay, &Texts::room_cantJoinTitle, &Texts::home_actionFailed},
    {noMediaPath, ifWasInside, OnPage::stay, &Texts::room_cantJoinTitle,
     &Texts::room_networkBlocksMedia},
    {notSecure, ifWasInside, OnPage::stay, &Texts::room_cantJoinTitle,
     &Texts::room_connectionNotSecure},

    {displaced, byHand, OnPage::stay, &Texts::room_disconnectedTitle,
     &Texts::room_openedAnotherDevice},
    {noAnswer, byItself, OnPage::stay, &Texts::room_disconnectedTitle,
     &Texts::room_connectionInterrupted},
    {noConnection, byItself, OnPage::stay, &Texts::room_disconnectedTitle,
     &Texts::room_connectionInterrupted},
    {connectionLost, byItself, OnPage::stay, &Texts::room_disconnectedTitle,
     &Texts::room_connectionInterrupted},
};

}  // namespace

const EndRule& ruleOf(const data::RoomEnd& end) {
  return *std::ranges::find(rules, end.reason, &EndRule::reason);
}

bool comesBackByItself(const data::RoomEnd& end) {
  const auto rule = ruleOf(end).tryAgain;
  return rule == byItself || (rule == ifWasInside && end.wasInside);
}

QString endText(const Texts& texts, const data::RoomEnd& end) {
  QString known = core::translated(texts, end.words).value_or(end.words);
  if (end.limit) known = core::planLimitMessage(texts, *end.limit);
  if (end.reason == notOpenNow && end.time)
    known = texts.room_roomOpensAt(l10n::dateText(*end.time, u"EEE, MMM d • h:mm a"_s));
  return known.isEmpty() ? (texts.*ruleOf(end).text)() : known;
}

}  // namespace providers

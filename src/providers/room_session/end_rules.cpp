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

data::RoomEnd::Reason reasonOf(media::MediaProblem problem) {
  return problem == media::MediaProblem::notSecure ? notSecure
         : problem == media::MediaProblem::noPath  ? noMediaPath
         : problem == media::MediaProblem::removed ? removed
         : problem == media::MediaProblem::ended   ? ended
                                                   : noConnection;
}

}  // namespace

data::RoomEnd::Reason reasonOf(media::DisconnectReason goodbye) {
  if (const auto why = media::whySentAway(goodbye)) return reasonOf(*why);
  return goodbye == media::DisconnectReason::duplicateIdentity ? displaced : connectionLost;
}

data::RoomEnd endOfJoin() {
  try {
    throw;
  } catch (const data::EntryRefusal& refusal) {
    return refusal.end;
  } catch (const media::MediaError& error) {
    return {.reason = reasonOf(error.problem())};
  } catch (const std::exception&) {
    return {.reason = noAnswer};
  }
}

// The service refuses a meeting that is not on: not yet, not today, or not any more. To somebody
// who was there a moment ago this is one thing, unless his own goes on.
data::RoomEnd seenFromInside(data::RoomEnd end, bool goesOn) {
  const bool isOff =
      end.reason == notStarted || end.reason == notOpenNow || end.reason == linkExpired;
  if (isOff && !goesOn) end = {.reason = ended};
  end.wasInside = true;
  return end;
}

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

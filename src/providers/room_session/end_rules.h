// What follows when somebody is not let into a meeting, or is not in it any more.
#pragma once

#include "data/room_end.h"
#include "l10n/app_localizations.h"
#include "media/media_types.h"

namespace providers {

enum class TryAgain {
  never,
  byHand,
  ifWasInside,  // by itself for who was in the meeting a moment ago, else by hand
  byItself
};

enum class OnPage { stay, leave, wait, signIn, askPasscode, askTakeover };

struct EndRule {
  using Text = QString (l10n::AppLocalizations::*)() const;

  data::RoomEnd::Reason reason;
  TryAgain tryAgain;
  OnPage onPage;
  Text title;
  Text text;
  Text farewell = nullptr;  // said after the page has gone, when that is not the text
};

// Why a join has failed, from the error that is being handled.
data::RoomEnd endOfJoin();
data::RoomEnd::Reason reasonOf(media::DisconnectReason goodbye);
// The same end, for who was there a moment ago, and whose own meeting may go on.
data::RoomEnd seenFromInside(data::RoomEnd end, bool goesOn);

const EndRule& ruleOf(const data::RoomEnd& end);

bool comesBackByItself(const data::RoomEnd& end);

// The rule's text, or what is known of this case.
QString endText(const l10n::AppLocalizations& texts, const data::RoomEnd& end);

}  // namespace providers

// Every way out of the meeting. The meeting is marked as left before the page goes, so that nobody
// is taken back into it.
#pragma once

#include "providers/room_page/room_context.h"

namespace providers {

class Leaving {
 public:
  explicit Leaving(RoomContext& context) : context_(context) {}

  // The leave button: only the host of a running meeting is asked what he means.
  kit::Task<> leave();
  // "Back" closes what is open beside the stage first, and then asks everybody.
  kit::Task<> goBack();
  // Whether the router may leave the room now. While the user is in the meeting it may not: he is
  // asked, and the page leaves by itself.
  kit::Task<bool> mayLeave();

  // The user's sign-in is over, and with it his place in the meeting. The page stays until he has
  // been told.
  void signedOut();

  // Whoever comes again is asked at the door again. The service hears it once.
  void releaseAdmission();
  // Ends what runs for this meeting; again and again without harm.
  void endEverything() const;
  // On every way out: what was written and could not be sent is said, to be copied.
  void closeChat() const;

 private:
  kit::Task<bool> asksHost();
  kit::Task<bool> asks();
  kit::Task<bool> endForEveryone();
  kit::Task<> leaveNow();
  kit::Task<> leaveForGood();
  kit::Task<> askAndLeave();
  bool leadsHere(const QString& location) const;

  RoomContext& context_;
  bool asking_ = false;
  bool leaving_ = false;
  bool released_ = false;  // the admission
};

}  // namespace providers

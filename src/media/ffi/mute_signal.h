// Tells the library whether a local track is muted.
//
// The library passes each change on to the server from threads of its own. Two that come at once
// can overtake each other, and the others in the room would read the first of them for ever: so
// each waits until the one before must have gone, and what has changed back meanwhile is not told.
#pragma once

#include <memory>

#include "media/feed.h"

namespace media::ffi {

class MuteSignal : public std::enable_shared_from_this<MuteSignal> {
 public:
  explicit MuteSignal(uint64_t track) : track_(track) {}

  void tell(bool muted);
  // For a server that may not have heard the last change. It is told changes only.
  void tellAgain();
  // The server has decided it.
  void follow(bool muted) { told_ = wanted_ = muted; }

  // Each change that the library was told of, and will repeat as an event.
  Feed<bool>& changes() { return changes_; }

 private:
  void next();

  const uint64_t track_;
  bool wanted_ = false;
  bool told_ = false;
  bool repeats_ = false;
  bool rests_ = false;
  Feed<bool> changes_;
};

}  // namespace media::ffi

// The way into the meeting: the media room first, then the realtime channel; and the way back in.
#pragma once

#include "kit/clock.h"
#include "providers/room_page/room_context.h"

namespace providers {

class JoinFlow {
 public:
  explicit JoinFlow(RoomContext& context) : context_(context) {}

  kit::Task<> join();
  kit::Task<> retryWithTakeover();
  kit::Task<> retryWithPasscode(QString passcode);

  // By the user's own hand.
  kit::Task<> rejoin();
  // The user has come back to the program.
  void returned();

  // Whether to come back by itself after such an end.
  bool comesBackAfter(const data::RoomEnd& end);

  void roomChanged(const RoomState* previous, const RoomState& next);

  // He was told before the program's last attempt, and counts on none.
  bool knowsHeIsOut() const { return knowsHeIsOut_; }

  // When the room was first reached.
  std::optional<kit::Instant> connectedAt() const { return connectedAt_; }

 private:
  kit::Task<> ensureChannel();
  kit::Task<> enterAgain(kit::Task<> joining);
  void arrived();

  RoomContext& context_;
  std::optional<kit::Instant> connectedAt_;
  bool knowsHeIsOut_ = false;
  bool isChosen_ = false;  // by the user, in place of his other device
};

}  // namespace providers

// What the page does when the user is not let in, or the meeting ends under him: it leads
// elsewhere, asks a question, or has a lost room brought back.
#pragma once

#include "providers/room_page/join_flow.h"

namespace providers {

class Refusals {
 public:
  Refusals(RoomContext& context, JoinFlow& flow) : context_(context), flow_(flow) {}

  void roomChanged(const RoomState& next);

  // The waiting room goes on with what the guest entered.
  bool hasHandedOver() const { return handedOver_; }

 private:
  void act(const data::RoomEnd& end);
  kit::Task<> leave(data::RoomEnd end);
  kit::Task<> hearWhy();
  void waitForHost();
  void askForAccount(const QString& why);
  kit::Task<> askTakeover(QString question);
  kit::Task<> askPasscode();

  RoomContext& context_;
  JoinFlow& flow_;
  bool asking_ = false;
  bool handedOver_ = false;
};

}  // namespace providers

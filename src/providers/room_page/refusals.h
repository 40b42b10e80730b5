// What happens when the service refuses the user or the meeting ends under him: some refusals lead
// elsewhere, some ask a question, and a lost room is brought back.
#pragma once

#include "providers/room_page/join_flow.h"

namespace providers {

class Refusals {
 public:
  Refusals(RoomContext& context, JoinFlow& flow) : context_(context), flow_(flow) {}

  void roomChanged(const RoomState* previous, const RoomState& next);

  // The waiting room goes on with what the guest entered.
  bool hasHandedOver() const { return handedOver_; }

 private:
  // False when the error is none that the page acts on.
  bool act(const QString& error);
  void stopReconnecting();
  void exitWith(const QString& text);
  kit::Task<> exitFromMiniWindow(QString text);
  void handOverToWaitingRoom(const QString& error);
  void askForAccount(const QString& error);
  void offerTakeover(const QString& error);
  void offerPasscode(const QString& error);
  void tooManyPasscodes(const QString& error);
  void roomIsClosed(const QString& error);
  void linkExpired(const QString& error);
  void notStarted(const QString& error);
  void endedByHost(const QString& error);
  void removedByHost(const QString& error);
  kit::Task<> promptTakeover(QString question);
  kit::Task<> promptForPasscode();

  RoomContext& context_;
  JoinFlow& flow_;
  bool asking_ = false;
  bool handedOver_ = false;
};

}  // namespace providers

// Turns what happens around the meeting into short notices: people at the door, requests of the
// host, devices that come and go.
#pragma once

#include "providers/room_page/room_part.h"

namespace providers {

struct WaitingParticipant;
struct WaitingRoomParticipantsState;
struct ParticipantRequest;
struct DeviceGone;
enum class WbClosing;

class RoomNotices : public RoomPart {
 public:
  explicit RoomNotices(RoomContext& context) : RoomPart(context) {}

  void start();

 private:
  void waitingListChanged(const WaitingRoomParticipantsState* before,
                          const WaitingRoomParticipantsState& now);
  void asked(const ParticipantRequest& request);
  void announce(const WaitingParticipant& one);
  bool isWaiting(const QString& participantKey) const;
  void deviceVanished(const DeviceGone& device);
  void mutedByHost();
  void tellSilence();
  void tellShareLost();
  void boardCloses(WbClosing closing);
  kit::Task<> askForUnsavedBoard();

  bool shareLost_ = false;
  QString announced_;  // who was named last of those who wait
};

}  // namespace providers

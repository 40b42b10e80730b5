// The page of one open meeting: joins it when it opens, keeps its parts in step with the room, and
// takes everything back when it closes.
#pragma once

#include "providers/room_page/absent_people.h"
#include "providers/room_page/chat_notices.h"
#include "providers/room_page/leaving.h"
#include "providers/room_page/panel_requests.h"
#include "providers/room_page/push_to_talk.h"
#include "providers/room_page/refusals.h"
#include "providers/room_page/room_events.h"
#include "providers/room_page/room_notices.h"
#include "providers/room_page/room_recording.h"

namespace providers {

class RoomPage {
 public:
  RoomPage(kit::Container& values, RoomScreen& screen, QString meetingId);
  ~RoomPage();
  RoomPage(const RoomPage&) = delete;
  RoomPage& operator=(const RoomPage&) = delete;

  // The window has come to the front.
  void activated();

  // How long the meeting lasts, as "01:02:05"; empty outside of it.
  QString elapsed() const;

  RoomContext context;
  JoinFlow flow{context};
  Refusals refusals{context, flow};
  Leaving leaving{context};
  RoomEvents events{context};
  PushToTalk pushToTalk{context};

 private:
  void roomChanged(const RoomState* previous, const RoomState& next);
  void askAgain();
  void tick();
  bool isNewest() const;
  void leaveBehind();

  RoomRecording recording_{context};
  RoomNotices notices_{context};
  ChatNotices chat_{context};
  PanelRequests panels_{context};
  AbsentPeople absent_{context};
  int number_;  // of this page among all that were opened
  kit::Instant lastTick_;
  kit::Timer seconds_;
  kit::Subscription exits_;
  std::vector<kit::Subscription> following_;
};

}  // namespace providers

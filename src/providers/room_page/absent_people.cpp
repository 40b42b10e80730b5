#include "providers/room_page/absent_people.h"

#include "kit/state/basics.h"
#include "providers/room_session/hand_raise.h"
#include "providers/room_session/leaders.h"
#include "providers/room_session/room_notifier.h"
#include "providers/signals/local_recording_room.h"

namespace providers {

void AbsentPeople::start() {
  const auto again = [this](const auto*, const auto&) { look(); };
  follow(roomNotifierProvider, again);
  follow(raisedHandsProvider, again);
  follow(localRecordingRoomProvider, again);
}

void AbsentPeople::look() {
  auto absent = context_.values.read(raisedHandsProvider);
  for (const auto& recorder : context_.values.read(localRecordingRoomProvider).recorders.keys())
    absent += recorder;
  const auto room = context_.room();
  if (!room.isLive()) absent.clear();
  for (const auto& person : room.participants()) absent -= person.identity;
  std::erase_if(missing_, [&](const auto& one) { return !absent.contains(one.first); });
  for (const auto& identity : std::as_const(absent))
    if (!missing_.contains(identity))
      missing_[identity] =
          context_.values.read(kit::clockProvider)->after(longestAbsence, [this, identity] {
            forget(identity);
          });
}

void AbsentPeople::forget(const QString& identity) {
  context_.values.set(raisedHandsProvider,
                      context_.values.read(raisedHandsProvider) - QSet{identity});
  context_.values.holder(localRecordingRoomProvider)->recorderStopped(identity);
}

}  // namespace providers

// All that lives with the media room, in the order in which the room session calls it.
#pragma once

#include "kit/tasks.h"
#include "providers/devices/room_companion.h"

namespace providers {

// Calls them one after another, as room_companion.h says. Where one of them fails, the others go
// on; once the room has ended, nobody is told of it any more.
class RoomCompanions {
 public:
  RoomCompanions() = default;
  RoomCompanions(std::initializer_list<std::shared_ptr<RoomCompanion>> all) : all_(all) {}

  void joining();
  kit::Task<> connected(std::shared_ptr<media::MediaRoom> room);
  kit::Task<> entered();
  void happened(const media::RoomEvent& event);
  void ended();  // does nothing without a joining()

 private:
  void tell(const std::function<void(RoomCompanion&)>& call);
  kit::Task<> start(std::function<kit::Task<>(RoomCompanion&)> call);

  std::vector<std::shared_ptr<RoomCompanion>> all_;
  kit::Generation rooms_;
  bool areCalled_ = false;
};

// Making them must not touch the room session.
extern const kit::Provider<RoomCompanions> roomCompanionsProvider;

}  // namespace providers

// Forgets what somebody said of himself when he has left without taking it back: that his hand is
// raised, or that he records.
#pragma once

#include "providers/room_page/room_part.h"

namespace providers {

class AbsentPeople : public RoomPart {
 public:
  explicit AbsentPeople(RoomContext& context) : RoomPart(context) {}

  void start();

 private:
  void look();
  void forget(const QString& identity);

  std::map<QString, kit::Timer> missing_;
};

}  // namespace providers

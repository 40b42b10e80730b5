#include "ui/room/page/room_header_model.h"

#include "providers/room/meeting.h"

namespace {

using services::ConnectionKind;

class RoomHeader : public room_test::Meeting {
 protected:
  RoomHeader() { model.startWith(container); }
  bool isOffline() const { return model.property("offline").toBool(); }

  ui::RoomHeaderModel model;
};

TEST_F(RoomHeader, AMeetingThatWorksIsNotOfflineWhateverTheDesktopSays) {
  network->become(ConnectionKind::none);
  EXPECT_TRUE(isOffline());
  join();
  EXPECT_FALSE(isOffline());
  client->room->loseConnection();
  settle();
  EXPECT_TRUE(isOffline());
  network->become(ConnectionKind::wireless);
  EXPECT_FALSE(isOffline());
}

}  // namespace

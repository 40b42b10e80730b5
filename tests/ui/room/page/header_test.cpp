#include "ui/room/page/room_header_model.h"

#include "providers/room_session/meeting.h"

namespace {

using namespace Qt::StringLiterals;
using services::ConnectionKind;

class RoomHeader : public room_test::Meeting {
 protected:
  RoomHeader() { model.startWith(container); }
  bool isOffline() const { return model.property("offline").toBool(); }

  ui::RoomHeaderModel model;
};

TEST_F(RoomHeader, TheNetworkIsCheckedUntilItWasMeasured) {
  using enum media::ConnectionQuality;
  join();
  const auto sign = [&] { return model.property("networkText").toString(); };
  EXPECT_EQ(sign(), u"Checking…"_s);
  const std::pair<media::ConnectionQuality, QString> signs[] = {
      {excellent, u"Excellent"_s}, {good, u"Good"_s}, {poor, u"Poor"_s}, {lost, u"Disconnected"_s}};
  for (const auto& [quality, text] : signs) {
    client->room->measure(u"me"_s, quality);
    settle();
    EXPECT_EQ(sign(), text);
  }
}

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

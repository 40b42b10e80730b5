#include "ui/room/kit/room_icons.h"

#include <QImage>

#include "testing/testing.h"
#include "ui/widgets/icons.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

TEST(RoomIcons, KnowWhichPicturesBringTheirColours) {
  EXPECT_TRUE(RoomIcons::isSelfColoured(u"assets/icons/room/mute.svg"_s));
  EXPECT_FALSE(RoomIcons::isSelfColoured(u"assets/icons/room/video_off_light.svg"_s));
  EXPECT_FALSE(RoomIcons::isSelfColoured(u"mic_on.svg"_s));
}

// Every picture that the room names must be in the packed artwork.
TEST(RoomIcons, AreAllThere) {
  const QStringList names{u"mic_on"_s,
                          u"mute"_s,
                          u"video_on"_s,
                          u"video_off"_s,
                          u"video_off_light"_s,
                          u"screen_share"_s,
                          u"chat"_s,
                          u"participants"_s,
                          u"react_face"_s,
                          u"react"_s,
                          u"more_option"_s,
                          u"more_horizontal"_s,
                          u"speaker_view"_s,
                          u"grid_view"_s,
                          u"device_settings"_s,
                          u"share_meeting"_s,
                          u"play_video"_s,
                          u"white_board"_s,
                          u"meeting_option"_s,
                          u"meeting_info"_s,
                          u"record"_s,
                          u"change_display_name"_s,
                          u"hand_palm"_s,
                          u"recording_indicator"_s,
                          u"speaking"_s,
                          u"speaking_mic/level_1"_s,
                          u"hand_raise"_s,
                          u"speaking_mic/level_5"_s,
                          u"invite_user"_s,
                          u"copy"_s,
                          u"speaker"_s,
                          u"background_effect"_s,
                          u"network_good"_s,
                          u"network_moderate"_s,
                          u"network_bad"_s,
                          u"network_unknown"_s};
  for (const auto& name : names) {
    const QString asset = u"assets/icons/room/"_s + name + u".svg"_s;
    EXPECT_FALSE(iconImage(asset, QSize(24, 24)).isNull()) << name.toStdString();
  }
}

}  // namespace
}  // namespace ui

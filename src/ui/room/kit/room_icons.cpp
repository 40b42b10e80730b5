#include "ui/room/kit/room_icons.h"

#include <QSet>

using namespace Qt::StringLiterals;

namespace ui {
namespace {
const QString folder = u"assets/icons/room/"_s;
}

bool RoomIcons::isSelfColoured(const QString& asset) {
  static const QSet<QString> own{folder + u"mic_on.svg"_s, folder + u"mute.svg"_s,
                                 folder + u"video_on.svg"_s, folder + u"video_off.svg"_s};
  return own.contains(asset);
}

QString RoomIcons::sheetVariant(const QString& asset) {
  static const QSet<QString> drawn{u"meeting_option"_s, u"screen_share"_s, u"device_settings"_s,
                                   u"share_meeting"_s,  u"meeting_info"_s, u"play_video"_s,
                                   u"speaker_view"_s,   u"grid_view"_s,    u"record"_s,
                                   u"hand_palm"_s,      u"react"_s,        u"white_board"_s};
  QString name = asset.section(u'/', -1);
  if (name.endsWith(u".svg")) name.chop(4);
  return drawn.contains(name) ? folder + u"sheet/"_s + name + u".svg"_s : asset;
}

}  // namespace ui

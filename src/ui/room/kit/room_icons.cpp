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

}  // namespace ui

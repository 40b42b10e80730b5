#include "platform/desktop/motion_setting.h"

using namespace Qt::StringLiterals;

namespace platform {

MotionSetting::MotionSetting(Tell tell, const QDBusConnection& bus)
    : tell_(std::move(tell)),
      gnome_(
          u"org.gnome.desktop.interface"_s, u"enable-animations"_s,
          [this](const QVariant& enabled) { set(isGnomeStill_, !enabled.toBool()); }, bus),
      kde_(
          u"org.kde.kdeglobals.KDE"_s, u"AnimationDurationFactor"_s,
          [this](const QVariant& factor) {
            bool isNumber = false;
            const double length = factor.toDouble(&isNumber);
            set(isKdeStill_, isNumber && length == 0);
          },
          bus) {}

void MotionSetting::set(bool& isStill, bool still) {
  isStill = still;
  tell_(isGnomeStill_ || isKdeStill_);
}

}  // namespace platform

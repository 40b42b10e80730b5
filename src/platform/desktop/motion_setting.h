// Tells when somebody wants nothing to move by itself on his desktop, or wants it again.
#pragma once

#include "platform/desktop/desktop_setting.h"

namespace platform {

class MotionSetting {
 public:
  using Tell = std::function<void(bool unwanted)>;

  explicit MotionSetting(Tell tell, const QDBusConnection& bus = QDBusConnection::sessionBus());

 private:
  void set(bool& isStill, bool still);

  Tell tell_;
  // Each desktop has a setting of its own, and can answer for the other's, which nobody has
  // touched.
  bool isGnomeStill_ = false;
  bool isKdeStill_ = false;
  DesktopSetting gnome_;
  DesktopSetting kde_;
};

}  // namespace platform

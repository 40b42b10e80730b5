#include "ui/devices/device_settings.h"

#include "ui/widgets/modals.h"

using namespace Qt::StringLiterals;

namespace ui {

void showDeviceSettings(QObject* switches, bool atBackgrounds) {
  const QString page = u"qrc:/qt-project.org/imports/Palvora/Devices/DeviceSettings.qml"_s;
  Modals::instance().show(QUrl(page), {{u"switches"_s, QVariant::fromValue(switches)},
                                       {u"atBackgrounds"_s, atBackgrounds}});
}

}  // namespace ui

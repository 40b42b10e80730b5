#include "ui/devices/device_settings.h"

#include "ui/widgets/modals.h"

using namespace Qt::StringLiterals;

namespace ui {

void showDeviceSettings(QObject* switches, bool atBackgrounds) {
  const QString page = u"qrc:/qt-project.org/imports/Palvora/Devices/DeviceSettings.qml"_s;
  QVariantMap inputs{{u"atBackgrounds"_s, atBackgrounds}};
  if (switches) inputs[u"switches"_s] = QVariant::fromValue(switches);
  Modals::instance().show(QUrl(page), inputs);
}

}  // namespace ui

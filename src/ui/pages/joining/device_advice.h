// Looks after the chosen devices while the user is not in a meeting yet: replaces what has gone,
// and warns of an echo.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "providers/devices/device_providers.h"
#include "ui/model/page_model.h"

namespace ui {

class DeviceAdvice : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  // Microphone and loudspeaker of different devices make an echo; this offers two that make none.
  // Empty when nothing is better.
  Q_PROPERTY(QString betterPair READ betterPair NOTIFY changed FINAL)

 public:
  QString betterPair() const;
  Q_INVOKABLE void useBetterPair();

 protected:
  void start() override;

 private:
  using Pair = std::pair<media::Device, media::Device>;

  void replaceMissing(const services::DeviceLists& devices);
  std::optional<Pair> findBetterPair() const;
  kit::Task<> use(Pair pair);

  bool hasCamera_ = false;
};

}  // namespace ui

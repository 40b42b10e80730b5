// The devices offered before a meeting, and which of them are chosen.
#pragma once

#include <QtQml/qqmlregistration.h>

#include <QVariantList>

#include "providers/room_media/device_providers.h"
#include "ui/model/page_model.h"

namespace ui {

class DeviceChoice : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("the page's model has it")
  // {value, text}; the first one, with an empty value, is the system's own choice.
  Q_PROPERTY(QVariantList cameras READ cameras NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList microphones READ microphones NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList speakers READ speakers NOTIFY changed FINAL)
  // Empty: the system's own choice.
  Q_PROPERTY(QString camera READ camera NOTIFY changed FINAL)
  Q_PROPERTY(QString microphone READ microphone NOTIFY changed FINAL)
  Q_PROPERTY(QString speaker READ speaker NOTIFY changed FINAL)
  // Microphone and loudspeaker of different devices make an echo; this offers a pair that does not.
  // Empty when there is no better one.
  Q_PROPERTY(QString betterPair READ betterPair NOTIFY changed FINAL)

 public:
  using DeviceId = std::optional<QString>;

  QVariantList cameras() const { return menu(devices_.cams); }
  QVariantList microphones() const { return menu(devices_.mics); }
  QVariantList speakers() const { return menu(devices_.outs); }
  QString camera() const;
  QString microphone() const { return microphone_.value_or(QString()); }
  QString speaker() const { return speaker_.value_or(QString()); }
  QString betterPair() const;

  bool hasCamera() const { return !devices_.cams.empty(); }
  bool hasMicrophone() const { return !devices_.mics.empty(); }

  Q_INVOKABLE void chooseCamera(const QString& id);
  Q_INVOKABLE void chooseMicrophone(const QString& id);
  Q_INVOKABLE void chooseSpeaker(const QString& id);
  Q_INVOKABLE void useBetterPair();

 protected:
  void start() override;

 private:
  using Pair = std::pair<media::Device, media::Device>;

  static QVariantList menu(const services::Devices& devices);
  void adopt(const services::DeviceLists& devices);
  std::optional<Pair> findBetterPair() const;
  void store(DeviceId providers::PreMeetingPreferences::*field, const DeviceId& id);
  void pin(DeviceId providers::ExplicitDeviceChoice::*field, const DeviceId& id);

  services::DeviceLists devices_;
  DeviceId microphone_;
  DeviceId speaker_;
};

}  // namespace ui

// Camera and microphone of the running meeting, on and off.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "providers/devices/device_button.h"
#include "ui/model/page_model.h"

namespace ui {

class RoomMediaSwitches : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool cameraOn READ isCameraOn NOTIFY changed FINAL)
  Q_PROPERTY(bool microphoneOn READ isMicrophoneOn NOTIFY changed FINAL)
  Q_PROPERTY(bool cameraBusy READ isCameraBusy NOTIFY changed FINAL)
  Q_PROPERTY(bool microphoneBusy READ isMicrophoneBusy NOTIFY changed FINAL)
  Q_PROPERTY(bool cameraAllowed READ isCameraAllowed NOTIFY changed FINAL)
  Q_PROPERTY(bool microphoneAllowed READ isMicrophoneAllowed NOTIFY changed FINAL)
  Q_PROPERTY(int cameraTurnedOff READ cameraTurnedOff NOTIFY changed FINAL)
  Q_PROPERTY(int microphoneTurnedOff READ microphoneTurnedOff NOTIFY changed FINAL)

 public:
  bool isCameraOn() const { return camera().on; }
  bool isMicrophoneOn() const { return microphone().on; }
  bool isCameraBusy() const { return camera().busy; }
  bool isMicrophoneBusy() const { return microphone().busy; }
  bool isCameraAllowed() const { return camera().allowed; }
  bool isMicrophoneAllowed() const { return microphone().allowed; }
  int cameraTurnedOff() const { return camera().turnedOff; }
  int microphoneTurnedOff() const { return microphone().turnedOff; }

  // Every press counts, also while the device is still being switched: who opened the microphone by
  // mistake closes it with the next press.
  Q_INVOKABLE void toggleCamera();
  Q_INVOKABLE void toggleMicrophone();

 protected:
  void start() override;

 private:
  providers::DeviceButton camera() const;
  providers::DeviceButton microphone() const;
};

}  // namespace ui

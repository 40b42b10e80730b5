// Camera and microphone of the running meeting, on and off.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "ui/model/page_model.h"

namespace ui {

class RoomMediaSwitches : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool cameraOn READ isCameraOn NOTIFY changed FINAL)
  Q_PROPERTY(bool microphoneOn READ isMicrophoneOn NOTIFY changed FINAL)
  // What is on can always be turned off.
  Q_PROPERTY(bool cameraAllowed READ isCameraAllowed NOTIFY changed FINAL)
  Q_PROPERTY(bool microphoneAllowed READ isMicrophoneAllowed NOTIFY changed FINAL)

 public:
  bool isCameraOn() const;
  bool isMicrophoneOn() const;
  bool isCameraAllowed() const;
  bool isMicrophoneAllowed() const;

  Q_INVOKABLE void toggleCamera();
  Q_INVOKABLE void toggleMicrophone();

 protected:
  void start() override;
};

}  // namespace ui

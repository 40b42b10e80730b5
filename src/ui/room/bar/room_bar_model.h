// The controls of the open meeting: what their buttons show and do.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "bar_part.h"
#include "bar_state.h"
#include "providers/room_view/room_view.h"

namespace ui {

class RoomBarModel : public BarPart {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool live READ isLive NOTIFY changed FINAL)
  Q_PROPERTY(bool inMeeting READ isInMeeting NOTIFY changed FINAL)
  Q_PROPERTY(bool wide READ isWide NOTIFY changed FINAL)

  Q_PROPERTY(bool microphoneOn READ isMicrophoneOn NOTIFY changed FINAL)
  Q_PROPERTY(bool microphoneBusy READ isMicrophoneBusy NOTIFY changed FINAL)
  Q_PROPERTY(bool microphoneAllowed READ isMicrophoneAllowed NOTIFY changed FINAL)
  Q_PROPERTY(int microphoneTurnedOff READ microphoneTurnedOff NOTIFY changed FINAL)
  Q_PROPERTY(bool cameraOn READ isCameraOn NOTIFY changed FINAL)
  Q_PROPERTY(bool cameraBusy READ isCameraBusy NOTIFY changed FINAL)
  Q_PROPERTY(bool cameraAllowed READ isCameraAllowed NOTIFY changed FINAL)
  Q_PROPERTY(int cameraTurnedOff READ cameraTurnedOff NOTIFY changed FINAL)

  Q_PROPERTY(int people READ people NOTIFY changed FINAL)
  Q_PROPERTY(int waiting READ waiting NOTIFY changed FINAL)
  Q_PROPERTY(int unread READ unread NOTIFY changed FINAL)
  Q_PROPERTY(bool participantsOpen READ isParticipantsOpen NOTIFY changed FINAL)
  Q_PROPERTY(bool chatOpen READ isChatOpen NOTIFY changed FINAL)

  Q_PROPERTY(bool gallery READ isGallery NOTIFY changed FINAL)
  Q_PROPERTY(bool canChangeView READ canChangeView NOTIFY changed FINAL)
  Q_PROPERTY(bool leaveHasMenu READ leaveHasMenu NOTIFY changed FINAL)

 public:
  bool isLive() const { return shown_.live; }
  bool isInMeeting() const { return shown_.inMeeting; }
  bool isWide() const { return shown_.wide; }
  bool isMicrophoneOn() const { return shown_.microphone.on; }
  bool isMicrophoneBusy() const { return shown_.microphone.busy; }
  bool isMicrophoneAllowed() const { return shown_.microphone.allowed; }
  int microphoneTurnedOff() const { return shown_.microphone.turnedOff; }
  bool isCameraOn() const { return shown_.camera.on; }
  bool isCameraBusy() const { return shown_.camera.busy; }
  bool isCameraAllowed() const { return shown_.camera.allowed; }
  int cameraTurnedOff() const { return shown_.camera.turnedOff; }
  int people() const { return shown_.people; }
  int waiting() const { return shown_.waiting; }
  int unread() const { return shown_.unread; }
  bool isParticipantsOpen() const { return shown_.participantsOpen; }
  bool isChatOpen() const { return shown_.chatOpen; }
  bool isGallery() const { return shown_.gallery; }
  bool canChangeView() const { return shown_.canChangeView; }
  bool leaveHasMenu() const { return shown_.leaveHasMenu; }

  // Every press counts, also while the device is still being switched: who opened the microphone by
  // mistake closes it with the next press.
  Q_INVOKABLE void pressMicrophone();
  Q_INVOKABLE void pressCamera();

  Q_INVOKABLE void toggleParticipants() { toggle(providers::RoomPanel::participants); }
  Q_INVOKABLE void toggleChat();
  Q_INVOKABLE void openSettings() { toggle(providers::RoomPanel::settings); }
  Q_INVOKABLE void changeView();

 protected:
  void start() override;

 private:
  BarState read() const;
  void refresh();
  void toggle(providers::RoomPanel panel);

  BarState shown_;
};

}  // namespace ui

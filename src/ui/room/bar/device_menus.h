// The menus beside the microphone's and the camera's button, and the choice of where the meeting is
// heard.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "bar_menu.h"

namespace ui {

class MicrophoneMenu : public BarMenu {
  Q_OBJECT
  QML_ELEMENT

 protected:
  void start() override;
  MenuList makeList() override;

 private:
  void addModes(MenuList& list);
};

class CameraMenu : public BarMenu {
  Q_OBJECT
  QML_ELEMENT

 protected:
  void start() override;
  MenuList makeList() override;

 private:
  void addBlur(MenuList& list);
};

class SpeakerMenu : public BarMenu {
  Q_OBJECT
  QML_ELEMENT
  // What kind of output is in use, or that the system has muted it.
  Q_PROPERTY(QString picture READ picture NOTIFY entriesChanged FINAL)

 public:
  QString picture() const;

 protected:
  void start() override;
  MenuList makeList() override;
};

}  // namespace ui

// A button whose Accessible.role and states are those that it names itself. Qt Quick writes its own
// over them as soon as a screen reader is there.
#pragma once

#include <private/qquickabstractbutton_p.h>

namespace ui {

class HeardButton : public QQuickAbstractButton {
  Q_OBJECT
  QML_ELEMENT

 protected:
  void accessibilityActiveChanged(bool) override {}
};

}  // namespace ui

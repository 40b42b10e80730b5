// A button whose Accessible.role and states are those that it names itself: Qt Quick writes its own
// over them as soon as a screen reader is there. It takes no press that was meant for something
// else.
#pragma once

#include <private/qquickabstractbutton_p.h>

#include "ui/widgets/unasked.h"

namespace ui {

class HeardButton : public QQuickAbstractButton {
  Q_OBJECT
  QML_ELEMENT
  // What it is about has just come or changed by itself: see Unasked.
  Q_PROPERTY(bool tooEarly READ isTooEarly)
  // The pointer was moved to it; it did not come under a pointer that rests, as on a new page.
  Q_PROPERTY(bool pointedAt READ isPointedAt NOTIFY pointedAtChanged FINAL)
  // Nobody can take back what it does: others see or hear somebody, or something is lost. It takes
  // no press of whoever goes on pressing at one place.
  Q_PROPERTY(bool grave MEMBER grave_ NOTIFY graveChanged FINAL)

 public:
  bool isTooEarly() const;
  bool isPointedAt() const { return pointedAt_; }

  // The buttons in this place are others from now on, also where they are the same items: the
  // second half of a double click was meant for those of before.
  static void renew(const QQuickItem& place);

 Q_SIGNALS:
  void pointedAtChanged();
  void graveChanged();

 protected:
  void accessibilityActiveChanged(bool) override {}
  bool event(QEvent* event) override;
  void focusOutEvent(QFocusEvent* event) override;

 private:
  bool refuses(const QEvent& event);
  bool isExpected();
  bool isSecondHalf(const QPointerEvent& event);
  void comeUp(Unasked::Hand hand);
  void follow(const QHoverEvent& pointer);
  bool pointedAt_ = false;
  bool grave_ = false;
  bool refused_ = false;  // the last press of the mouse
};

}  // namespace ui

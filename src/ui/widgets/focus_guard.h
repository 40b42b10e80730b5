// Keeps the keyboard with what lies on top: a page behind a dialog or a menu cannot take it, and
// when the last one has closed, what had it before has it again. Where nothing in a dialog takes
// it, the dialog itself does, so that screen readers say its name; also for what is out of use for
// a while, as a form is while it is sent.
#pragma once

#include <QPointer>
#include <QQuickItem>

namespace ui {

class FocusGuard : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  // What gets the keyboard when nobody has it.
  Q_PROPERTY(QQuickItem* pages MEMBER pages_)

 protected:
  void itemChange(ItemChange change, const ItemChangeData& data) override;

 private:
  void remember();
  void check();
  // The popup that wants all keys while something below it has them.
  QQuickItem* robbed() const;
  void giveBack();
  void watchDisabled();
  bool resume();

  QPointer<QQuickWindow> window_;
  // What had the keyboard before a popup, and whether one could see it there.
  QPointer<QQuickItem> last_;
  bool lastWasMarked_ = false;
  bool inPopup_ = false;
  QPointer<QQuickItem> focused_;
  // What lost the keyboard of a dialog because it could not be used, and what has it instead.
  QPointer<QQuickItem> disabled_;
  QPointer<QQuickItem> standIn_;
  QQuickItem* pages_ = nullptr;
};

}  // namespace ui

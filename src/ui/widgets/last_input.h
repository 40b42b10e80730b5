// Whether the user's hand is on the keyboard, and where it pressed the window last. What gets the
// keyboard without being pressed, such as a dialog that opens, shows it then.
#pragma once

#include <QObject>
#include <QPointF>
#include <QQmlEngine>

namespace ui {

class LastInput : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
 public:
  static LastInput& instance();
  static LastInput* create(QQmlEngine*, QJSEngine*);

  bool wasKey() const { return wasKey_; }
  Q_INVOKABLE QPointF place() const { return place_; }
  // For forceActiveFocus(): controls show their ring for this one, or hide it.
  Q_INVOKABLE int focusReason() const {
    return wasKey_ ? Qt::TabFocusReason : Qt::OtherFocusReason;
  }

  bool eventFilter(QObject* watched, QEvent* event) override;

 Q_SIGNALS:
  void keyPressed();

 private:
  LastInput();
  bool wasKey_ = false;
  QPointF place_;
};

}  // namespace ui

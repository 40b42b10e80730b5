// What the user's hands do: whether they are on the keyboard, which keys they hold, and where they
// pressed the window last, with a finger or the mouse. What gets the keyboard without being
// pressed, such as a dialog that opens, shows it then.
#pragma once

#include <QHash>
#include <QPointer>
#include <QPointF>
#include <QQmlEngine>

class QKeyEvent;

namespace ui {

class LastInput : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
  // What was pressed last was pressed by a finger. Text that the mouse could select would keep the
  // finger, and what it stands in would not scroll.
  Q_PROPERTY(bool finger READ wasFinger NOTIFY fingerChanged)
 public:
  static LastInput& instance();
  static LastInput* create(QQmlEngine*, QJSEngine*);

  bool wasKey() const { return wasKey_; }
  bool wasFinger() const { return wasFinger_; }
  Q_INVOKABLE QPointF place() const { return place_; }
  // Whether this window was pressed since it has the keyboard, which may have come with that.
  Q_INVOKABLE bool wasPressed() const { return wasPressed_; }
  // For forceActiveFocus(): controls show their ring for this one, or hide it.
  Q_INVOKABLE int focusReason() const {
    return wasKey_ ? Qt::TabFocusReason : Qt::OtherFocusReason;
  }
  // Whether an input method has only the accent of a dead key so far, which waits for its letter.
  Q_INVOKABLE bool isAccent(const QString& composed) const;

  bool eventFilter(QObject* watched, QEvent* event) override;

 Q_SIGNALS:
  void fingerChanged();
  void keyPressed();
  void pointerMoved(QPointF scenePlace);

 private:
  LastInput();
  bool isHeld(const QKeyEvent& key, const QObject* focused);

  bool wasKey_ = false;
  bool wasFinger_ = false;
  bool wasPressed_ = false;
  QPointF place_;
  QPointF pointer_;
  QHash<quint32, QPointer<const QObject>> held_;  // keys, and what had the keyboard then
  quint32 asked_ = 0;                             // the key that may be a shortcut
};

}  // namespace ui

// Asks for something once when the present event is over, and not at all if its owner is gone by
// then: Qt.callLater() still runs the functions of what was destroyed meanwhile.
#pragma once

#include <QObject>
#include <QQmlEngine>
#include <QQuickItem>

namespace ui {

class Later : public QObject {
  Q_OBJECT
  QML_ELEMENT
 public:
  using QObject::QObject;
  Q_INVOKABLE void call();

 Q_SIGNALS:
  void due();

 private:
  bool asked_ = false;
};

// The same once for each picture of the window, just before it is drawn: for what lays things out,
// which many events between two pictures must not repeat.
class BeforePicture : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
 public:
  using QQuickItem::QQuickItem;
  Q_INVOKABLE void call() { polish(); }

 Q_SIGNALS:
  void due();

 protected:
  void updatePolish() override { Q_EMIT due(); }
};

}  // namespace ui

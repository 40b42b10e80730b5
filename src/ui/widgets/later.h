// Asks for something once when the present event is over, and not at all if its owner is gone by
// then: Qt.callLater() still runs the functions of what was destroyed meanwhile.
#pragma once

#include <QObject>
#include <QQmlEngine>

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

}  // namespace ui

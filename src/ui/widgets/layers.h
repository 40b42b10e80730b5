// What lies over the pages of a window.
#pragma once

#include <QObject>
#include <QQmlEngine>
#include <QQuickWindow>

namespace ui {

// The items of the open popups, the one on top first. Their parent objects are the popups.
QList<QQuickItem*> openPopups(const QQuickWindow& window);

// Qt gives no popup the wheel while a modal one lies below it. This does.
class WheelGuard : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
 public:
  // Each time a popup opens, as the last one to ask sees the events first.
  Q_INVOKABLE void watch(QQuickItem* layer) { layer->window()->installEventFilter(this); }

 protected:
  bool eventFilter(QObject* watched, QEvent* event) override;
};

}  // namespace ui

// What is to know about the pictures of the room's icon set, by their asset paths.
#pragma once

#include <QObject>
#include <QQmlEngine>

namespace ui {

class RoomIcons : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
 public:
  // The picture brings its own colours and blank space around it: it is drawn untinted, at 40 where
  // others are drawn at 28.
  Q_INVOKABLE static bool isSelfColoured(const QString& asset);
};

}  // namespace ui

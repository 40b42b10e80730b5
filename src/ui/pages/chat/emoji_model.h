// The emoji to choose from, in their groups.
#pragma once

#include <QObject>
#include <QQmlEngine>
#include <QVariantList>

namespace ui {

class Emoji : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
  // Lists of texts; the first of each stands for its group.
  Q_PROPERTY(QVariantList groups READ groups CONSTANT FINAL)

 public:
  static const QVariantList& groups();
};

}  // namespace ui

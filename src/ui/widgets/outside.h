// What QML needs to show the words of others.
#pragma once

#include <QObject>
#include <QQmlEngine>

#include "kit/text.h"

namespace ui {

class Outside : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
 public:
  Q_INVOKABLE static QString line(const QString& text, int longest) {
    return kit::plainLine(text, longest);
  }
};

}  // namespace ui

// "1:05", of milliseconds.
#pragma once

#include <QQmlEngine>

#include "kit/text.h"

namespace ui {

class Durations : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
 public:
  Q_INVOKABLE static QString text(qint64 milliseconds) {
    return kit::durationText(std::chrono::seconds(milliseconds / 1000));
  }
};

}  // namespace ui

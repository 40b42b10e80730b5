// What moves without end asks here whether it should.
#pragma once

#include <QObject>
#include <QQmlEngine>

#include "platform/desktop/motion_setting.h"

namespace ui {

class Motion : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
  Q_PROPERTY(bool unwanted MEMBER unwanted_ NOTIFY changed FINAL)

 Q_SIGNALS:
  void changed();

 private:
  bool unwanted_ = false;
  platform::MotionSetting setting_{[this](bool unwanted) {
    unwanted_ = unwanted;
    Q_EMIT changed();
  }};
};

}  // namespace ui

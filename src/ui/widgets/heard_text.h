// Text that screen readers read, unless it stands in something that has a name: see
// heard_control.cpp.
#pragma once

#include <private/qquickitem_p.h>
#include <private/qquicktext_p.h>

namespace ui {

class HeardText : public QQuickText {
  Q_OBJECT
  QML_ELEMENT

 public:
  explicit HeardText(QQuickItem* parent = nullptr) : QQuickText(parent) {
    QQuickItemPrivate::get(this)->setAccessible();
  }
};

}  // namespace ui

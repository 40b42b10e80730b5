// Typed or chosen, and nowhere else yet. Whoever would close the window or lead away from
// everything that is open asks first when there is any:
//
//   Unsaved { when: form.unsaved }
#pragma once

#include <QFuture>
#include <QObject>
#include <QQmlEngine>

namespace ui {

class Unsaved : public QObject {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool when READ isThere WRITE setThere NOTIFY changed FINAL)

 public:
  using QObject::QObject;
  ~Unsaved() override { setThere(false); }

  bool isThere() const { return there_; }
  void setThere(bool there) {
    if (std::exchange(there_, there) == there) return;
    count_ += there ? 1 : -1;
    Q_EMIT changed();
  }

  static bool any() { return count_ > 0; }

 Q_SIGNALS:
  void changed();

 private:
  inline static int count_ = 0;
  bool there_ = false;
};

}  // namespace ui

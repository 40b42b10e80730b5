// Typed or chosen, and nowhere else yet. Whoever would close the window or lead away from
// everything that is open asks first when there is any:
//
//   Unsaved { when: form.unsaved }
//
// What waits for its user elsewhere in the program, as the text of a chat does, is lost with the
// window only.
#pragma once

#include <array>

#include <QFuture>
#include <QObject>
#include <QQmlEngine>

namespace ui {

class Unsaved : public QObject {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool when READ isThere WRITE setThere NOTIFY changed FINAL)

 public:
  enum LostWith { thePage, theWindow };

  using QObject::QObject;
  explicit Unsaved(LostWith lostWith) : lostWith_(lostWith) {}
  ~Unsaved() override { setThere(false); }

  bool isThere() const { return there_; }
  void setThere(bool there) {
    if (std::exchange(there_, there) == there) return;
    counts_[lostWith_] += there ? 1 : -1;
    Q_EMIT changed();
  }

  static bool any(LostWith end = thePage) {
    return counts_[thePage] > 0 || (end == theWindow && counts_[theWindow] > 0);
  }

 Q_SIGNALS:
  void changed();

 private:
  inline static std::array<int, 2> counts_ = {};
  const LostWith lostWith_ = thePage;
  bool there_ = false;
};

}  // namespace ui

// How text fields behave in the whole program: a click beside one takes the keyboard out of it, a
// word that an input method puts together is written once, and the cursor stops blinking when
// nobody types, so that a waiting page costs no processor time.
#pragma once

#include <chrono>

#include <QObject>
#include <QPointer>
#include <QPointF>
#include <QQuickItem>
#include <QTimer>

class QInputMethodEvent;
class QQuickWindow;

namespace ui {

class TextInputHabits : public QObject {
 public:
  // Holds for all windows while it lives.
  explicit TextInputHabits(std::chrono::milliseconds patience = std::chrono::seconds(10));
  ~TextInputHabits() override;

  bool eventFilter(QObject* watched, QEvent* event) override;

 private:
  void blink();
  void leaveTextBeside(const QQuickWindow& window, QPointF place) const;
  void completeWord();
  bool isWrittenAgain(const QInputMethodEvent& letters);

  const int flashTime_;
  QTimer untilRest_;
  QPointF pressedAt_;
  QPointer<QQuickItem> pressedFrom_;  // what had the keyboard then
  QString composed_;                  // what an input method is still putting together
  QString written_;                   // the same, if that was just written
  QString repeated_;                  // what it would write a second time
};

}  // namespace ui

// The time of a short message. It runs only while people can see the program's window: whoever
// opens a minimised one finds what has happened meanwhile.
#pragma once

#include <optional>

#include <QTimer>

#include "ui/widgets/later.h"

namespace ui {

class ReadingTime : public QObject {
  Q_OBJECT
 public:
  ReadingTime();

  // Not while it is minimised, on another workspace or, where the desktop tells, behind others.
  static bool canBeSeen();

  void start(int milliseconds);
  void stop();
  bool isOver() const { return !timer_.isActive() && !waiting_; }
  // How long it has run since it was started.
  int passed() const { return timer_.isActive() ? timer_.interval() - timer_.remainingTime() : 0; }
  // Of a message that comes back: enough to read it again.
  int rest() const;

 Q_SIGNALS:
  void over();
  void seenAgain();

 protected:
  bool eventFilter(QObject* watched, QEvent* event) override;

 private:
  void look();

  QTimer timer_;
  std::optional<int> waiting_;  // what is left of it while nobody can see the message
  Later looking_;
};

}  // namespace ui

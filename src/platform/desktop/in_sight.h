// Brings a window back whose monitor was pulled. Some window managers leave an edge of it in sight,
// and not even that when it was maximised there and is no longer. Where the user chooses larger
// text, its content stays within it.
#pragma once

#include <QObject>
#include <QRect>
#include <QWindow>

namespace platform {

// All of the window and its frame within the area, smaller if need be.
QRect within(const QRect& area, const QRect& window, const QMargins& frame = {});

// Moves the window into its screen with the frame that it has or will have, unless all is on
// monitors.
void bringIntoSight(QWindow& window, const QMargins& frame);

class InSight : public QObject {
  Q_OBJECT

 public:
  explicit InSight(QWindow& window);

 private:
  void checkSoon();
  void measureAnew();
  void onceItsStateChanges(void (InSight::*act)());
  void check();

  QWindow& window_;
};

}  // namespace platform

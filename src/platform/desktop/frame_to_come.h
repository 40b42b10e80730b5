// A window between its small form without a frame and its normal one. GNOME hides it until another
// process has made the frame, and meanwhile gives the keyboard to another program.
#pragma once

#include <QObject>
#include <QWindow>

namespace platform {

class FrameToCome : public QObject {
  Q_OBJECT

 public:
  // The window gets the keyboard again if it has it now. It is maximised, or fills the screen, only
  // with its frame: earlier, GNOME takes its normal size for that of the frame, and it gets lower
  // each time.
  explicit FrameToCome(QWindow& window, Qt::WindowStates states = {});

  // Then the user has neither minimised the window nor turned to another program.
  static bool isAwaitedBy(const QWindow& window);
  // Whether the window will come to the front with a frame that it awaits: asked for earlier, GNOME
  // gives it back its small size.
  static bool bringsToFront(QWindow& window);

 private:
  bool eventFilter(QObject* object, QEvent* event) override;

  QWindow& window_;
  const Qt::WindowStates states_;
  bool toFront_;
  bool isHidden_ = false;
};

}  // namespace platform

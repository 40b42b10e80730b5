// A window between its small form without a frame and its normal one. GNOME hides it until another
// process has made the frame, and meanwhile gives the keyboard to another program.
#pragma once

#include <QObject>
#include <QWindow>

namespace platform {

class FrameToCome : public QObject {
  Q_OBJECT

 public:
  // The window gets the keyboard again if it has it now.
  explicit FrameToCome(QWindow& window);

  // Then the user has neither minimised the window nor turned to another program.
  static bool isAwaitedBy(const QWindow& window);
  // Whether the window will come to the front with a frame that it awaits: asked for earlier, GNOME
  // gives it back its small size.
  static bool bringsToFront(QWindow& window);

 private:
  bool eventFilter(QObject* object, QEvent* event) override;

  QWindow& window_;
  bool toFront_;
  bool isHidden_ = false;
};

}  // namespace platform

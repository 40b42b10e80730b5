// The program's window as a small one on top of all others, and back.
#pragma once

#include <QObject>
#include <QRegion>
#include <QTimer>
#include <QWindow>

namespace platform {

// For one to three tiles below each other, with a title bar and controls.
QSize miniWindowSize(int tiles);

class MiniWindow : public QObject {
  Q_OBJECT

 public:
  explicit MiniWindow(QWindow& window);
  // The window does not stay small.
  ~MiniWindow() override;

  // Whether this desktop keeps a window on top of the others. Wayland does not: there a small
  // window would only get lost.
  static bool isPossible();

  // Whoever has turned to another program while he waited is seen and heard from now on.
  void meetingBegins();
  void enter(int tiles);
  void setTiles(int tiles);
  // A minimised window only asks for attention, and gets its normal size when it is opened.
  void exit();
  // With its normal size. While the user is in another program it stays above that until he turns
  // to it; the keyboard stays where it is.
  void comeIntoSight();

 Q_SIGNALS:
  // The user has minimised the window or turned to another program. A menu of the desktop is none,
  // nor is a dialog that it opens for this one.
  void leftBehind();

 private:
  struct Normal {
    QRect pixels;  // of the monitors: the desktop's scale may change meanwhile
    QMargins frame;
    bool hasParent = false;  // most window managers keep a window's frame, and only empty it
    QRegion monitors;
    QSize minimum;
    Qt::WindowStates states;
  };

  void moved();
  void settled();
  void focusChanged();
  void take(int tiles);
  void keep(const QRect& place);
  static void restore(QWindow& window, const Normal& normal);

  QWindow& window_;
  bool on_ = false;
  int tiles_ = 1;
  QSize wanted_;
  Normal normal_;
  QTimer settling_;
  QTimer away_;
};

}  // namespace platform

// When pictures go to the screen. Each camera sends at its own moments, and every redraw costs the
// whole window: all that has come since the last one goes into the next.
#pragma once

#include <chrono>

#include <QElapsedTimer>
#include <QTimer>

namespace media {

// Lives on the application's thread.
class PicturePace final : public QObject {
  Q_OBJECT

 public:
  static PicturePace& instance();

  void askForPicture();  // one has come
  void askForStep();     // of something that moves slowly
  void askForChange();   // with the next pictures; at once where none move

 Q_SIGNALS:
  void redraws();

 private:
  explicit PicturePace(QObject* parent);
  bool picturesMove() const;
  // The next redraw comes this long after the last one, or earlier if somebody else asks for it.
  void ask(std::chrono::milliseconds gap);
  void redraw();

  QElapsedTimer sinceLast_;
  QElapsedTimer sincePicture_;
  QTimer next_;
};

}  // namespace media

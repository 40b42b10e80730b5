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
  // Shorter than the time between two pictures of any camera, so that none is left out.
  static constexpr std::chrono::milliseconds forPictures{30};
  // For what can wait until a picture comes; longer than most cameras take for one.
  static constexpr std::chrono::milliseconds forCompany{45};

  static PicturePace& instance();

  // The next redraw comes this long after the last one, or earlier if somebody else asks for it.
  void ask(std::chrono::milliseconds gap);

 Q_SIGNALS:
  void redraws();

 private:
  explicit PicturePace(QObject* parent);
  void redraw();

  QElapsedTimer sinceLast_;
  QTimer next_;
};

}  // namespace media

// Sound on its way to a loudspeaker, from a microphone or from what a loudspeaker plays, in steps
// of 10 ms.
#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include <QObject>
#include <QString>

#include "kit/tasks.h"
#include "platform/sound/sound_server.h"

struct pa_stream;

namespace platform {

// Samples have 16 bits; those of several channels come in turn.
struct SoundFormat {
  int rate = 48000;
  int channels = 1;
  size_t step() const { return static_cast<size_t>(rate / 100 * channels); }
};

// Opens when it is made, and again after the sound server has restarted. Its function runs on the
// server's thread and must be quick; once the stream is destroyed it does not run any more.
class SoundStream : public QObject {
  Q_OBJECT

 public:
  // Writes the next step for a loudspeaker that has so many samples of each channel left. False:
  // there is none yet, and the loudspeaker can wait.
  using Fill = std::function<bool(std::span<int16_t> step, int left)>;
  using Take = std::function<void(std::span<int16_t> step)>;

  // Plays where the program is heard.
  SoundStream(SoundFormat format, Fill fill);
  // An empty microphone is the system's default, also when that changes. While another one is gone,
  // the default stands in for it.
  SoundStream(QString microphone, SoundFormat format, Take take);
  // Hears all that the loudspeaker of this program plays, also from others. Does not end.
  SoundStream(SoundFormat format, Take take);
  ~SoundStream() override;

  // False when the device does not open.
  kit::Completer<bool> opening() const { return opened_; }

 Q_SIGNALS:
  // The device does not open, or is gone. The stream may be destroyed then.
  void ended();

 private:
  friend class SoundServer;
  enum class Kind { player, microphone, listener };

  // Under the lock of the server's loop, as all that follows.
  QString toOpen() const;
  void open();
  void close();
  void end();
  bool isOpen() const { return stream_ != nullptr; }
  bool isReady() const;
  bool isPlayed() const { return kind_ == Kind::player; }
  bool isListedAs(bool played, uint32_t index) const;
  QString wanted() const { return isPlayed() ? server_->speaker_ : microphone_; }
  QString present() const;
  void unmute() const;
  void follow();
  void followSpeaker(bool areDevicesNew);
  void play();
  void record();
  // How many of the next samples the microphone had before this stream.
  size_t heardBefore(size_t count);

  const std::shared_ptr<SoundServer> server_ = SoundServer::shared();
  const Kind kind_;
  const QString microphone_;
  const SoundFormat format_;
  const Fill fill_;
  const Take take_;
  pa_stream* stream_ = nullptr;
  QString tried_;  // the device on which it was last to open
  bool hasEnded_ = false;
  std::optional<bool> isMuted_;  // in the system, or its device is
  const kit::Completer<bool> opened_;
  std::vector<int16_t> samples_;                      // of the present step
  std::chrono::steady_clock::time_point hearsSince_;  // this device
  size_t taken_ = 0;                                  // samples, since then
};

}  // namespace platform

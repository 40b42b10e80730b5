// The desktop's sound server: which loudspeakers and microphones there are, and the one connection
// that all streams share. When the server restarts, everything comes back by itself.
#pragma once

#include <chrono>
#include <memory>
#include <vector>

#include <QObject>
#include <QString>
#include <QTimer>

struct pa_context;
struct pa_threaded_mainloop;

namespace platform {

class SoundStream;

struct SoundDevice {
  QString id;
  QString name;
  bool isDefault = false;

  bool operator==(const SoundDevice&) const = default;
};

bool hasDevice(const std::vector<SoundDevice>& list, const QString& id);

struct SoundDevices {
  std::vector<SoundDevice> speakers;
  std::vector<SoundDevice> microphones;

  bool operator==(const SoundDevices&) const = default;
};

// Lives on the application's thread. The server answers on a thread of its own, the loop; what both
// use is guarded by the loop's lock.
class SoundServer : public QObject {
  Q_OBJECT

 public:
  // The program's connection, open while somebody holds it.
  static std::shared_ptr<SoundServer> shared();
  ~SoundServer() override;

  // Waits a moment for the server's first answer.
  SoundDevices devices();

 Q_SIGNALS:
  void devicesChanged();

 private:
  friend class SoundStream;
  using Clock = std::chrono::steady_clock;
  class Lock {
   public:
    explicit Lock(pa_threaded_mainloop* loop);
    ~Lock();

   private:
    pa_threaded_mainloop* const loop_;
  };

  SoundServer();

  // Everything below happens under the lock, on either thread.
  void connectAnew();
  void disconnectNow();
  void followConnection();
  bool isConnected() const;
  void look();
  void finishLook();
  void publish(SoundDevices devices);
  // For a while after the connection was lost, nothing counts as gone yet.
  bool isRestarting() const { return Clock::now() < restartEnds_; }
  void tend();

  void add(SoundStream* stream);
  void remove(SoundStream* stream);

  pa_threaded_mainloop* const loop_;
  pa_context* context_ = nullptr;
  std::vector<SoundStream*> streams_;

  SoundDevices known_;
  SoundDevices found_;  // by the look that is under way
  QString defaultSpeaker_, defaultMicrophone_;
  bool hasAnswered_ = false;
  bool isLooking_ = false;
  bool looksAgain_ = false;

  bool wasConnected_ = false;
  Clock::time_point restartEnds_{};
  QTimer tending_;
};

}  // namespace platform

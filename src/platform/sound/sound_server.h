// The desktop's sound server: which loudspeakers and microphones there are, where this program is
// heard, and the one connection that all streams share. When the server restarts, everything comes
// back by itself.
#pragma once

#include <chrono>
#include <cstdint>
#include <map>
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
  // The system lets nothing through to this program or from it: the device is muted there, or what
  // the program plays or records on it.
  bool muted = false;
  uint32_t index = 0;  // another one after it was unplugged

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

  // Where everything is heard that this program plays, and the processes it has started. Empty: the
  // system's default, also when that changes. It stands in as long as the chosen one is not there.
  void setSpeaker(const QString& id);
  // Lets the system pass on again what the program records there; empty is the default microphone.
  void unmuteMicrophone(const QString& id);

 Q_SIGNALS:
  void devicesChanged();

 private:
  friend class SoundStream;
  using Clock = std::chrono::steady_clock;
  using Devices = std::vector<SoundDevice>;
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

  // A stream as the server lists it, also one of another process.
  struct Listed {
    bool isPlayed;
    uint32_t index;
    uint32_t device;
    bool muted;
  };
  const SoundStream* note(const Listed& stream);
  void place(const Listed& stream, const QString& wanted);
  void judge(Devices& devices, bool arePlayed) const;
  QString presentSpeaker() const;

  pa_threaded_mainloop* const loop_;
  pa_context* context_ = nullptr;
  std::vector<SoundStream*> streams_;

  QString speaker_;
  SoundDevices known_;
  SoundDevices found_;  // by the look that is under way
  QString defaultSpeaker_, defaultMicrophone_;
  bool hasAnswered_ = false;
  bool isLooking_ = false;
  bool looksAgain_ = false;

  // Streams are brought to their device once, again when there is another default, as the server
  // moves them then, and when a speaker is chosen. Whoever moves them meanwhile has it his way.
  struct Place {
    uint32_t device;
    QString besides;  // the default at that time
    bool operator==(const Place&) const = default;
  };
  std::map<std::pair<bool, uint32_t>, Place> placed_;

  bool wasConnected_ = false;
  Clock::time_point restartEnds_{};
  QTimer tending_;
};

}  // namespace platform

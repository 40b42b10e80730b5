// A sound server of the test's own, with virtual hardware: a "laptop" and a "headset", each with a
// loudspeaker and a microphone. Needs no sound card and runs for root, too.
#pragma once

#include <mutex>
#include <span>
#include <string>
#include <vector>

#include <QProcess>
#include <QTemporaryDir>

namespace testing_kit {

class SoundHardware {
 public:
  // Programs and libraries that look for a sound server find this one from now on.
  SoundHardware();
  ~SoundHardware();

  // The names under which programs see them. The laptop is the system's default.
  static QString speaker(const QString& set) { return "alsa_output." + set + ".analog-stereo"; }
  static QString microphone(const QString& set) { return "alsa_input." + set + ".mono-fallback"; }
  // What each microphone hears all the time: a steady tone of its own.
  static double tone(const QString& set) { return set == "laptop" ? 300 : 700; }

  void plug(const QString& set);
  void unplug(const QString& set);
  // A further microphone, which hears the laptop's loudspeaker, and whatever else is played to the
  // speaker that this names.
  QString plugRoomMicrophone();
  static QString roomMicrophone() { return "alsa_input.room.mono-fallback"; }
  // Any command of the server's, as for pactl. Gives what it answers.
  QString control(const QStringList& command);

  // The server ends, as after a crash; comes back with both sets plugged in.
  void stop();
  void start();

 private:
  QTemporaryDir folder_;
  QProcess server_;
};

// A process that plays a sound, for two minutes at most.
class Player {
 public:
  // Of 500 Hz; the same with a second of silence after every two; hiss in words, with pauses.
  enum class Sound { tone, calls, talk };
  enum class StartedBy { test, somebody };  // somebody else
  explicit Player(Sound sound, StartedBy parent = StartedBy::test,
                  const QString& speaker = "@DEFAULT_SINK@");
  ~Player();

  static constexpr double hertz = 500;

 private:
  QTemporaryDir folder_;
  QProcess child_;
  qint64 other_ = 0;
};

// Judges sound in steps of 10 ms: one channel, 48 kHz. It may arrive on any thread.
class Hearing {
 public:
  void take(std::span<const int16_t> samples);

  bool hasBegun() const;
  // Whether the newest sound is a tone of this pitch that had no gap for so long. On a machine that
  // is too busy for its sound server this becomes true a little later.
  bool isTone(double hertz, double seconds) const;
  // Whether there was nothing to hear for so long.
  bool isSilent(double seconds) const;
  // Sounds that had a tenth of a second of silence before them.
  int soundCount() const;
  // Everything heard so far, in words, for a test that fails.
  std::string report() const;

 private:
  struct Step {
    bool isSilent = true;
    int waves = 0;  // that began in it
  };
  std::span<const Step> newest(double seconds) const;

  mutable std::mutex mutex_;
  std::vector<Step> steps_;
  Step step_;
  int samples_ = 0;  // of the present step
  bool isUp_ = false;
};

// Hears what a loudspeaker plays.
class Ears : public Hearing {
 public:
  explicit Ears(const QString& speaker);
  ~Ears();

 private:
  QProcess recorder_;
};

}  // namespace testing_kit

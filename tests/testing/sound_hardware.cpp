#include "testing/sound_hardware.h"

#include <cmath>
#include <csignal>
#include <cstring>
#include <numbers>
#include <random>

#include <sys/prctl.h>
#include <sys/stat.h>

#include <QFile>
#include <QLocalSocket>

#include "testing/testing.h"

using namespace Qt::StringLiterals;

namespace testing_kit {
namespace {

constexpr int rate = 48000;
constexpr int stepSize = rate / 100;
constexpr int quiet = 100;  // what coding leaves of silence

void endWithThisProgram(QProcess& process) {
  process.setChildProcessModifier([] { prctl(PR_SET_PDEATHSIG, SIGKILL); });
}

}  // namespace

// --- SoundHardware ---

SoundHardware::SoundHardware() {
  const QByteArray folder = folder_.path().toLocal8Bit();
  for (const auto* place : {"PULSE_RUNTIME_PATH", "PULSE_STATE_PATH", "XDG_RUNTIME_DIR"})
    qputenv(place, folder);
  qputenv("PULSE_SERVER", "unix:" + folder + "/native");
  endWithThisProgram(server_);
  start();
}

SoundHardware::~SoundHardware() { stop(); }

void SoundHardware::start() {
  const QString socket = folder_.filePath(u"native"_s);
  server_.start(u"pulseaudio"_s,
                {u"-n"_s, u"--daemonize=no"_s, u"--exit-idle-time=-1"_s, u"--use-pid-file=no"_s,
                 u"--log-target=null"_s, u"-L"_s, u"module-stream-restore"_s, u"-L"_s,
                 u"module-native-protocol-unix auth-anonymous=1 socket="_s + socket});
  waitUntil([&] {
    QLocalSocket knock;
    knock.connectToServer(socket);
    return knock.waitForConnected();
  });
  plug(u"laptop"_s);
  plug(u"headset"_s);
  control({u"set-default-sink"_s, speaker(u"laptop"_s)});
  control({u"set-default-source"_s, microphone(u"laptop"_s)});
}

void SoundHardware::stop() {
  server_.kill();
  server_.waitForFinished();
}

void SoundHardware::plug(const QString& set) {
  control({u"load-module"_s, u"module-null-sink"_s, u"sink_name="_s + speaker(set),
           u"sink_properties=device.description="_s + set + u"_speaker"_s});
  control({u"load-module"_s, u"module-sine-source"_s, u"source_name="_s + microphone(set),
           u"frequency=%1"_s.arg(tone(set)), u"rate=%1"_s.arg(rate)});
}

void SoundHardware::unplug(const QString& set) {
  for (const QString& module : control({u"list"_s, u"modules"_s, u"short"_s}).split(u'\n'))
    if (module.contains(u'.' + set + u'.'))
      control({u"unload-module"_s, module.section(u'\t', 0, 0)});
}

QString SoundHardware::plugRoomMicrophone() {
  const QString air = u"air"_s;
  control({u"load-module"_s, u"module-null-sink"_s, u"sink_name="_s + air, u"channels=1"_s,
           u"channel_map=mono"_s});
  control({u"load-module"_s, u"module-loopback"_s, u"latency_msec=60"_s, u"source_dont_move=true"_s,
           u"sink_dont_move=true"_s, u"source=%1.monitor"_s.arg(speaker(u"laptop"_s)),
           u"sink="_s + air});
  control({u"load-module"_s, u"module-remap-source"_s, u"master=%1.monitor"_s.arg(air),
           u"source_name="_s + roomMicrophone()});
  return air;
}

QString SoundHardware::control(const QStringList& command) {
  QProcess pactl;
  pactl.start(u"pactl"_s, command);
  waitUntil([&] { return pactl.state() == QProcess::NotRunning; });
  if (pactl.exitCode() != 0)
    throw std::runtime_error("pactl " + command.join(u' ').toStdString() + ": " +
                             pactl.readAllStandardError().toStdString());
  return QString::fromUtf8(pactl.readAllStandardOutput());
}

// --- Player ---

Player::Player(Sound sound, StartedBy parent, const QString& speaker) {
  std::vector<int16_t> samples(120 * rate);
  std::minstd_rand random(7);
  std::normal_distribution<float> hiss(0, 3000);
  for (size_t i = 0; i < samples.size(); ++i) {
    const float second = static_cast<float>(i) / rate;
    if (sound == Sound::calls && i / rate % 3 == 2) continue;
    samples[i] = static_cast<int16_t>(sound == Sound::talk
                                          ? hiss(random) * std::max(0.F, std::sin(9 * second))
                                          : 8000 * std::sin(2 * std::numbers::pi * hertz * second));
  }
  QFile file(folder_.filePath(u"sound"_s));
  file.open(QIODevice::WriteOnly);
  file.write(reinterpret_cast<const char*>(samples.data()), samples.size() * sizeof(int16_t));
  file.close();
  const QStringList command{u"--raw"_s,        u"--format=s16le"_s,      u"--rate=%1"_s.arg(rate),
                            u"--channels=1"_s, u"--device="_s + speaker, file.fileName()};
  endWithThisProgram(child_);
  if (parent == StartedBy::test) {
    child_.start(u"paplay"_s, command);
    return;
  }
  // Until the process that lets it go has ended, it counts as started by the test, and what it
  // plays is brought to the chosen loudspeaker. So it waits for that.
  const QString gate = folder_.filePath(u"gate"_s);
  ::mkfifo(gate.toLocal8Bit(), 0600);
  QProcess::startDetached(
      u"sh"_s, QStringList{u"-c"_s, u"read go <\"$0\"; exec paplay \"$@\""_s, gate} + command, {},
      &other_);
  QFile(gate).open(QIODevice::WriteOnly);
}

Player::~Player() {
  if (other_) ::kill(static_cast<pid_t>(other_), SIGKILL);
  child_.kill();
  child_.waitForFinished();
}

// --- Hearing ---

void Hearing::take(std::span<const int16_t> samples) {
  const std::lock_guard lock(mutex_);
  for (const int16_t sample : samples) {
    if (std::abs(sample) > quiet) {
      step_.isSilent = false;
      if (sample > 0 && !isUp_) ++step_.waves;
      isUp_ = sample > 0;
    }
    if (++samples_ < stepSize) continue;
    steps_.push_back(std::exchange(step_, {}));
    samples_ = 0;
  }
}

// Nothing as long as it is less than that.
std::span<const Hearing::Step> Hearing::newest(double seconds) const {
  const auto count = static_cast<size_t>(seconds * 100);
  return steps_.size() < count ? std::span<const Step>() : std::span(steps_).last(count);
}

bool Hearing::hasBegun() const {
  const std::lock_guard lock(mutex_);
  return !steps_.empty();
}

bool Hearing::isTone(double hertz, double seconds) const {
  const std::lock_guard lock(mutex_);
  const auto steps = newest(seconds);
  int waves = 0;
  for (const Step& step : steps) {
    if (step.isSilent) return false;
    waves += step.waves;
  }
  return std::abs(waves / seconds - hertz) <= hertz / 50 + 1 / seconds;
}

bool Hearing::isSilent(double seconds) const {
  const std::lock_guard lock(mutex_);
  const auto steps = newest(seconds);
  return !steps.empty() && std::ranges::all_of(steps, &Step::isSilent);
}

int Hearing::soundCount() const {
  const std::lock_guard lock(mutex_);
  int count = 0, silence = 10;
  for (const Step& step : steps_) {
    count += !step.isSilent && silence >= 10;
    silence = step.isSilent ? silence + 1 : 0;
  }
  return count;
}

std::string Hearing::report() const {
  const std::lock_guard lock(mutex_);
  int silent = 0, sounds = 0, waves = 0;
  for (size_t i = 0; i < steps_.size(); ++i) {
    silent += steps_[i].isSilent;
    sounds += !steps_[i].isSilent && (i == 0 || steps_[i - 1].isSilent);
    waves += steps_[i].waves;
  }
  const int sounding = static_cast<int>(steps_.size()) - silent;
  return std::to_string(steps_.size() * 10) + " ms heard, " + std::to_string(silent * 10) +
         " ms of them silent, " + std::to_string(sounds) + " sounds of about " +
         std::to_string(sounding ? waves * 100 / sounding : 0) + " Hz";
}

Ears::Ears(const QString& speaker) {
  endWithThisProgram(recorder_);
  QObject::connect(&recorder_, &QProcess::readyReadStandardOutput, &recorder_, [this] {
    const QByteArray bytes = recorder_.read(recorder_.bytesAvailable() / 2 * 2);
    take({reinterpret_cast<const int16_t*>(bytes.constData()), bytes.size() / sizeof(int16_t)});
  });
  recorder_.start(u"parec"_s,
                  {u"--device="_s + speaker + u".monitor"_s, u"--format=s16le"_s,
                   u"--rate=%1"_s.arg(rate), u"--channels=1"_s, u"--latency-msec=20"_s});
  waitUntil([this] { return hasBegun(); });
}

Ears::~Ears() {
  recorder_.disconnect();
  recorder_.kill();
  recorder_.waitForFinished();
}

}  // namespace testing_kit

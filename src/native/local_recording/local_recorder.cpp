#include "native/local_recording/local_recorder.h"

#include "native/local_recording/mp4_duration.h"
#include "native/local_recording/recorded_file.h"
#include "native/pixels/bgra.h"

#include <cmath>
#include <filesystem>

namespace native {
namespace {

using std::chrono::milliseconds;
using std::chrono::seconds;

constexpr auto writersLimit = seconds(4);        // For the last picture to leave.
constexpr auto encoderLimit = seconds(8);        // For FFmpeg to complete the file.
constexpr auto failedEncoderLimit = seconds(2);  // When it has stopped reading before.
constexpr auto longestBacklog = seconds(10);     // The sound of this time is still there.
constexpr auto lengthOfBlock = milliseconds(10);
constexpr auto longestSoundDelay = milliseconds(150);
constexpr std::chrono::nanoseconds longestPicture = milliseconds(500);  // While the file is late.
constexpr std::size_t mostLatePictures = 40;
constexpr int largestSide = 8192;
// A fragment is written every two seconds. A busy machine may be late with them, a full disk not.
constexpr auto longestStandstill = seconds(15);
constexpr auto standstillOfFullDisk = seconds(5);

}  // namespace

LocalRecorder::LocalRecorder(Log log, std::shared_ptr<RecordingClock> clock)
    : log_(std::move(log)), time_(std::move(clock)) {
  sources_.follow([this] { return time_.length() - lengthOfBlock * blocksWritten_.load(); });
}

LocalRecorder::~LocalRecorder() { finish(); }

bool LocalRecorder::start(const RecorderConfig& config, std::string& errorText) {
  if (isActive()) {
    errorText = "already recording";
    return false;
  }
  for (const int side : {config.width, config.height}) {
    if (side >= 1 && side <= largestSide) continue;
    errorText = "unusable picture size";
    return false;
  }
  encoder_ = EncoderProcess::start(buildArguments(config), log_, errorText);
  if (!encoder_) return false;

  config_ = config;
  interval_ = std::chrono::nanoseconds(1'000'000'000 / std::max(config_.fps, 1));
  time_.start();
  sources_.clear();
  framesWritten_ = 0;
  blocksWritten_ = 0;
  failed_ = timeLost_ = fileSeen_ = false;
  fileSize_ = 0;
  grownAt_ = paintedAt_ = {};
  late_.clear();
  state_ = State::Recording;
  writer_ = std::thread([this] { write(); });
  log_("recording " + std::to_string(config.width) + "x" + std::to_string(config.height) + "@" +
       std::to_string(config.fps) + " via " + config.ffmpegPath + " -> " + config.outputPath);
  return true;
}

void LocalRecorder::resume() {
  sources_.keepNewestSound({});  // What was said during the pause stays out of the file.
  time_.resume();
}

LocalRecorder::Result LocalRecorder::finish() {
  State recording = State::Recording;
  if (!state_.compare_exchange_strong(recording, State::Finishing)) return {};
  stopWriting();
  Result result;
  result.exitCode = encoder_->finish(failed_ ? failedEncoderLimit : encoderLimit);
  result.path = config_.outputPath;
  log_("ffmpeg exited with " + std::to_string(result.exitCode));

  const RecordedFile file = readRecordedFile(result.path);
  result.diskFull = isDiskFull();
  const bool whole = file.complete && result.exitCode == 0;
  result.playable = whole || file.seconds > 0;
  result.partial = !whole || failed_ || timeLost_;
  if (!whole && result.playable) {
    std::error_code ignored;  // Half a fragment at the end plays no worse than none.
    std::filesystem::resize_file(result.path, file.wholeSize, ignored);
    result.durationMs = std::llround(file.seconds * 1000);
  } else if (config_.fps > 0) {
    result.durationMs = framesWritten_ * 1000 / config_.fps;
  }
  if (result.playable && result.durationMs > 0)
    stampMp4Duration(result.path, static_cast<double>(result.durationMs) / 1000, log_);
  release();
  return result;
}

void LocalRecorder::abort() {
  State recording = State::Recording;
  if (!state_.compare_exchange_strong(recording, State::Finishing)) return;
  encoder_->kill();  // First, so that no write waits for it any more.
  stopWriting();
  encoder_->finish(seconds(5));
  std::error_code ignored;
  std::filesystem::remove(config_.outputPath, ignored);
  release();
}

void LocalRecorder::stopWriting() {
  time_.stop();
  writer_.join();
}

void LocalRecorder::release() {
  encoder_.reset();
  sources_.clear();
  state_ = State::Idle;
}

// A file whose folder was removed is written on without a word, and on a full disk FFmpeg may live
// on and take nothing more.
bool LocalRecorder::hasFailed() {
  if (!isRecording()) return false;
  std::error_code missing;
  const auto size = std::filesystem::file_size(config_.outputPath, missing);
  fileSeen_ |= !missing;
  if (!missing && std::exchange(fileSize_, size) != size) grownAt_ = time_.length();
  if (standsStill()) failed_ = true;
  return failed_ || (fileSeen_ && missing);
}

bool LocalRecorder::standsStill() const {
  const auto still = time_.length() - grownAt_;
  return still > longestStandstill || (still > standstillOfFullDisk && isDiskFull());
}

bool LocalRecorder::isDiskFull() const {
  return native::isDiskFull(std::filesystem::path(config_.outputPath).parent_path());
}

// FFmpeg is not ready to read. True gives up on it.
bool LocalRecorder::delayed() {
  paintAhead();
  return failed_ || time_.sinceStop() > writersLimit;
}

// Each round sends the picture painted in the round before, now that its sound is complete. While
// the file is behind, cheap repetitions let it catch up, with the sound that has waited and a new
// picture now and then.
void LocalRecorder::write() {
  EncoderProcess::ignoreBrokenPipes();
  picture_ = paint();
  while (time_.waitFor(interval_ * (framesWritten_ + 1))) {
    dropLongBacklog();
    if (!writePicture()) return;
    if (time_.length() >= interval_ * (framesWritten_ + 1)) {
      takeLatePicture();
      continue;
    }
    // Sound that came late in one piece would stay late for the rest of the file.
    sources_.keepNewestSound(longestSoundDelay);
    paintNow();
  }
  // What FFmpeg has not taken yet still belongs to the file.
  dropLongBacklog();
  do {
    if (!writePicture()) return;
    takeLatePicture();
  } while (time_.length() > interval_ * framesWritten_);
}

// With a third of the bytes that the canvas has: a busy machine is slow to pass them on.
VideoFrame LocalRecorder::paint() {
  compositor_.compose(canvas_, config_.width, config_.height);
  return bgraToI420(canvas_.data(), config_.width, config_.height);
}

void LocalRecorder::paintNow() {
  late_.clear();
  paintedAt_ = time_.length();
  picture_ = paint();
}

// Keeps what the meeting looks like now until the file has come to this time. The later it is, the
// fewer pictures it gets.
void LocalRecorder::paintAhead() {
  const auto now = time_.length();
  const auto late = now - interval_ * framesWritten_;
  if (now - paintedAt_ < std::max(interval_, std::min(late / 4, longestPicture))) return;
  if (late_.size() >= mostLatePictures) return;
  paintedAt_ = now;
  late_.push_back({now, paint()});
}

void LocalRecorder::takeLatePicture() {
  paintAhead();
  for (; !late_.empty() && late_.front().time <= interval_ * framesWritten_; late_.pop_front())
    picture_ = late_.front().picture;
}

// A time whose sound is gone is lost to the file.
void LocalRecorder::dropLongBacklog() {
  const auto backlog = time_.length() - interval_ * (framesWritten_ + 1);
  if (backlog <= longestBacklog) return;
  log_("lost " + std::to_string(duration_cast<milliseconds>(backlog).count()) + " ms");
  timeLost_ = true;
  time_.forget(backlog);
  sources_.keepNewestSound(duration_cast<milliseconds>(interval_));
  paintNow();
}

bool LocalRecorder::writePicture() {
  // The sound first: FFmpeg wants some of it before it takes a second picture.
  ++framesWritten_;
  if (!writeSound()) {
    log_("audio pipe closed");
  } else if (!encoder_->writeVideo(picture_.y, sizeOfPlanes(picture_),
                                   [this] { return delayed(); })) {
    log_("video pipe closed");
  } else {
    return true;
  }
  --framesWritten_;
  failed_ = true;
  return false;
}

// Fills the sound up to the end of the newest picture.
bool LocalRecorder::writeSound() {
  constexpr int blocksPerSecond = seconds(1) / lengthOfBlock;
  MediaSources::AudioBlock block;
  while (blocksWritten_ * std::max(config_.fps, 1) < framesWritten_ * blocksPerSecond) {
    sources_.mixBlock(block);
    if (!encoder_->writeAudio(block.data(), sizeof block, [this] { return delayed(); }))
      return false;
    ++blocksWritten_;
  }
  return true;
}

}  // namespace native

// One recording at a time: paints the scene, mixes the sound and has FFmpeg write both to a file.
//
// A picture goes out together with the sound of its time, when that time is over. So the two stay
// in step through pauses, slow moments and lost time.
#pragma once

#include "native/local_recording/compositor.h"
#include "native/local_recording/encoder_process.h"
#include "native/local_recording/ffmpeg.h"
#include "native/local_recording/recorded_time.h"

#include <atomic>
#include <deque>

namespace native {

class LocalRecorder {
 public:
  using Log = std::function<void(const std::string&)>;

  struct Result {
    int exitCode = -1;      // FFmpeg's; -1 when nothing was recorded.
    bool playable = false;  // The file holds something, however the recording ended.
    bool partial = false;   // A part of the recording is missing in it.
    bool diskFull = false;
    std::string path;
    std::int64_t durationMs = 0;

    bool operator==(const Result&) const = default;
  };

  LocalRecorder(Log log, std::shared_ptr<RecordingClock> clock);
  ~LocalRecorder();  // Finishes the file of a running recording.

  MediaSources& sources() { return sources_; }
  Compositor& compositor() { return compositor_; }

  // False with the reason when nothing was started.
  bool start(const RecorderConfig& config, std::string& errorText);
  void pause() { time_.pause(); }
  void resume();

  // Ends the recording and waits for the file, at most some seconds. May run on another thread than
  // the rest.
  Result finish();

  // Ends the recording at once and deletes its file. Does nothing when finish() was called already.
  void abort();

  bool isActive() const { return state_ != State::Idle; }
  bool isRecording() const { return state_ == State::Recording; }
  // The recording goes on for its owner, but nothing reaches the file any more.
  bool hasFailed();

 private:
  enum class State { Idle, Recording, Finishing };

  void write();
  void dropLongBacklog();
  bool writePicture();
  bool writeSound();
  bool delayed();
  VideoFrame paint();
  void paintNow();
  void paintAhead();
  void takeLatePicture();
  bool standsStill() const;
  bool isDiskFull() const;
  void stopWriting();
  void release();

  const Log log_;
  MediaSources sources_;
  Compositor compositor_{sources_};

  std::atomic<State> state_ = State::Idle;
  RecorderConfig config_;
  std::chrono::nanoseconds interval_{};  // From one picture to the next.
  std::unique_ptr<EncoderProcess> encoder_;
  RecordedTime time_;
  std::thread writer_;

  // The writer's own until it has ended.
  struct LatePicture {
    RecordedTime::Duration time;
    VideoFrame picture;
  };
  std::vector<std::uint8_t> canvas_;
  VideoFrame picture_;
  std::deque<LatePicture> late_;  // For when the file gets there.
  RecordedTime::Duration paintedAt_{};
  std::int64_t framesWritten_ = 0;
  std::atomic<std::int64_t> blocksWritten_ = 0;  // Read by those who bring sound.
  bool timeLost_ = false;
  std::atomic<bool> failed_ = false;

  // What hasFailed() saw last, and when the file has grown.
  bool fileSeen_ = false;
  std::uintmax_t fileSize_ = 0;
  RecordedTime::Duration grownAt_{};
};

}  // namespace native

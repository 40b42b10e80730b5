// Sends pictures at a steady pace, also while nothing moves: whoever comes later wants one too.
#pragma once

#include <thread>

#include "media/capture/worker.h"

namespace media {

class PacedCapture final : public VideoCapture {
 public:
  // Gives the present picture, on a thread of the capture. A null frame says that the source is
  // gone.
  using Grab = std::function<VideoFrame()>;

  // `open` is called on the application's thread and fails with MediaError.
  PacedCapture(QString sourceId, double frameRate, std::function<Grab()> open)
      : sourceId_(std::move(sourceId)), frameRate_(frameRate), open_(std::move(open)) {}
  ~PacedCapture() override { stop(); }

  QString deviceId() const override { return sourceId_; }
  kit::Task<> start(Receiver receiver) override;
  void stop() override;

 private:
  using Outlet = FrameOutlet<VideoFrame>;

  QString sourceId_;
  double frameRate_;
  std::function<Grab()> open_;
  Grab grab_;  // what it holds goes on the application's thread
  std::shared_ptr<Outlet> outlet_;
  std::jthread thread_;
};

}  // namespace media

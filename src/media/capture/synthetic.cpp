#include "media/capture/synthetic.h"

#include <chrono>
#include <cmath>
#include <numbers>
#include <thread>
#include <vector>

#include "media/capture/worker.h"

namespace media {

namespace {

// Calls a generator at an even pace on a thread of its own.
template <typename Frame>
class Generator final : public Capture<Frame> {
  using Outlet = FrameOutlet<Frame>;
  using Produce = std::function<void(int number, Outlet& outlet)>;

 public:
  Generator(std::chrono::microseconds pace, Produce produce)
      : pace_(pace), produce_(std::move(produce)) {}
  ~Generator() override { stop(); }

  QString deviceId() const override { return QStringLiteral("synthetic"); }
  kit::Task<> start(typename Capture<Frame>::Receiver receiver) override {
    outlet_ = std::make_shared<Outlet>(std::move(receiver));
    thread_ =
        std::jthread([pace = pace_, produce = produce_, outlet = outlet_](std::stop_token stop) {
          auto next = std::chrono::steady_clock::now();
          for (int number = 0; !stop.stop_requested(); ++number) {
            produce(number, *outlet);
            std::this_thread::sleep_until(next += pace);
          }
        });
    co_return;
  }
  void stop() override {
    if (outlet_) outlet_->close();
    outlet_.reset();
    thread_ = {};
  }

 private:
  std::chrono::microseconds pace_;
  Produce produce_;
  std::shared_ptr<Outlet> outlet_;
  std::jthread thread_;
};

// Slanted bars that wander, under a colour that changes slowly.
VideoFrame drawBars(QSize size, int number) {
  return VideoFrame::makeI420(size, [&](auto planes) {
    for (int y = 0; y < size.height(); ++y)
      for (int x = 0; x < size.width(); ++x)
        planes[0].data[y * planes[0].stride + x] =
            static_cast<uint8_t>(32 + (((x + y + 4 * number) >> 1) & 0x7f));
    const QSize half = VideoFrame::planeSize(VideoFrame::Format::i420, size, 1);
    const int tint = static_cast<int>(40 * std::sin(number * 0.02));
    for (int y = 0; y < half.height(); ++y) {
      std::fill_n(planes[1].data + y * planes[1].stride, half.width(),
                  static_cast<uint8_t>(128 + tint));
      std::fill_n(planes[2].data + y * planes[2].stride, half.width(),
                  static_cast<uint8_t>(128 - tint));
    }
  });
}

}  // namespace

std::unique_ptr<VideoCapture> makeTestPicture(QSize size, double frameRate,
                                              VideoProcessor processor) {
  return std::make_unique<Generator<VideoFrame>>(
      std::chrono::microseconds(static_cast<int64_t>(1e6 / frameRate)),
      [size, processor = std::move(processor)](int number, FrameOutlet<VideoFrame>& outlet) {
        const VideoFrame picture = drawBars(size, number);
        outlet.send(processor ? processor(picture) : picture);
      });
}

std::unique_ptr<AudioCapture> makeTone(double hertz) {
  return std::make_unique<Generator<AudioFrame>>(
      std::chrono::milliseconds(10), [hertz](int number, FrameOutlet<AudioFrame>& outlet) {
        std::vector<int16_t> samples(soundStep);
        for (int i = 0; i < soundStep; ++i) {
          const double seconds = (static_cast<double>(number) * soundStep + i) / soundRate;
          samples[i] =
              static_cast<int16_t>(6000 * std::sin(2 * std::numbers::pi * hertz * seconds));
        }
        outlet.send(samples);
      });
}

}  // namespace media

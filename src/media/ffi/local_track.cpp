#include <array>
#include <chrono>

#include <QPainter>

#include "media/ffi/convert.h"
#include "media/ffi/tracks.h"

namespace media::ffi {

namespace {

using namespace std::chrono_literals;

int64_t nowUs() {
  using namespace std::chrono;
  return duration_cast<microseconds>(steady_clock::now().time_since_epoch()).count();
}

// The library ends the program at pictures of a few pixels, as windows can have. They get a margin.
constexpr QSize smallestPicture(16, 16);

// What follows sooner the library may leave out, to keep to the frame rate.
constexpr auto afterLastPicture = 100ms;

VideoFrame largeEnough(const VideoFrame& frame) {
  const QSize size = frame.size().expandedTo(smallestPicture);
  if (size == frame.size()) return frame;
  QImage ground(size, QImage::Format_RGB32);
  ground.fill(Qt::black);
  QPainter(&ground).drawImage(0, 0, frame.toImage());
  return VideoFrame::fromImage(ground).with(frame.rotation(), frame.timestampUs());
}

// The end of the way for pictures: a source inside the library, which copies them.
class VideoSink {
 public:
  using Frame = VideoFrame;
  static constexpr TrackKind kind = TrackKind::video;

  explicit VideoSink(VideoSourceOptions options) : name_(options.isScreen ? "screen" : "camera") {
    options.size = options.size.expandedTo(smallestPicture);
    pb::FfiRequest request;
    auto* const source = request.mutable_new_video_source();
    source->set_type(pb::VIDEO_SOURCE_NATIVE);
    source->mutable_resolution()->set_width(options.size.width());
    source->mutable_resolution()->set_height(options.size.height());
    source->set_is_screencast(options.isScreen);
    source_ = Handle(Library::instance().request(request).new_video_source().source().handle());
  }

  // A source that never got a picture goes on making its own inside the library, for ever.
  ~VideoSink() {
    if (!used_) shrink();
  }
  VideoSink(const VideoSink&) = delete;
  VideoSink& operator=(const VideoSink&) = delete;

  Handle makeTrack() const {
    pb::FfiRequest request;
    request.mutable_create_video_track()->set_name(name_);
    request.mutable_create_video_track()->set_source_handle(source_.id());
    return Handle(Library::instance().request(request).create_video_track().track().handle());
  }
  static Feed<VideoFrame>& feedOf(Track& track) { return track.pictures(); }

  void take(const VideoFrame& picture) {
    used_ = true;
    const VideoFrame frame = largeEnough(picture);
    pb::FfiRequest request;
    auto* const capture = request.mutable_capture_video_frame();
    capture->set_source_handle(source_.id());
    capture->set_rotation(static_cast<pb::VideoRotation>(frame.rotation() / 90));
    capture->set_timestamp_us(frame.timestampUs() ? frame.timestampUs() : nowUs());
    auto* const buffer = capture->mutable_buffer();
    const bool packed = frame.format() == VideoFrame::Format::bgra;
    buffer->set_type(packed ? pb::BGRA : pb::I420);
    buffer->set_width(frame.size().width());
    buffer->set_height(frame.size().height());
    buffer->set_data_ptr(reinterpret_cast<uint64_t>(frame.plane(0).data));
    buffer->set_stride(frame.plane(0).stride);
    for (int i = 0; !packed && i < 3; ++i) {
      auto* const plane = buffer->add_components();
      plane->set_data_ptr(reinterpret_cast<uint64_t>(frame.plane(i).data));
      plane->set_stride(frame.plane(i).stride);
      plane->set_size(frame.plane(i).stride * frame.planeSize(i).height());
    }
    Library::instance().request(request);
  }

  // A tiny picture, for which the encoder is made anew.
  void shrink() {
    try {
      blank(VideoFrame::makeI420(smallestPicture, [](auto) {}));
    } catch (const MediaError&) {
      // Without the library there is no source either.
    }
  }

  // One black picture; the encoder repeats it.
  void blank(const VideoFrame& like) {
    take(VideoFrame::makeI420(like.size(), [&](auto planes) {
      for (int i = 0; i < 3; ++i) {
        const int lines = VideoFrame::planeSize(VideoFrame::Format::i420, like.size(), i).height();
        std::fill_n(planes[i].data, planes[i].stride * lines, i == 0 ? 16 : 128);
      }
    }));
  }

 private:
  const char* const name_;
  Handle source_;
  bool used_ = false;
};

class AudioSink {
 public:
  using Frame = AudioFrame;
  static constexpr TrackKind kind = TrackKind::audio;

  AudioSink() {
    pb::FfiRequest request;
    auto* const source = request.mutable_new_audio_source();
    source->set_type(pb::AUDIO_SOURCE_NATIVE);
    source->set_sample_rate(soundRate);
    source->set_num_channels(1);
    source->set_queue_size_ms(0);
    // The microphone has been through its own processing already.
    for (auto set : {&pb::AudioSourceOptions::set_echo_cancellation,
                     &pb::AudioSourceOptions::set_noise_suppression,
                     &pb::AudioSourceOptions::set_auto_gain_control})
      (source->mutable_options()->*set)(false);
    source_ = Handle(Library::instance().request(request).new_audio_source().source().handle());
  }

  Handle makeTrack() const {
    pb::FfiRequest request;
    request.mutable_create_audio_track()->set_name("microphone");
    request.mutable_create_audio_track()->set_source_handle(source_.id());
    return Handle(Library::instance().request(request).create_audio_track().track().handle());
  }
  static Feed<AudioFrame>& feedOf(Track& track) { return track.sound(); }

  void take(const AudioFrame& frame) {
    // The library reads the samples after the request has returned.
    auto& kept = kept_[next_++ % kept_.size()];
    kept.assign(frame.begin(), frame.end());
    pb::FfiRequest request;
    auto* const capture = request.mutable_capture_audio_frame();
    capture->set_source_handle(source_.id());
    auto* const buffer = capture->mutable_buffer();
    buffer->set_data_ptr(reinterpret_cast<uint64_t>(kept.data()));
    buffer->set_num_channels(1);
    buffer->set_sample_rate(soundRate);
    buffer->set_samples_per_channel(static_cast<uint32_t>(kept.size()));
    Library::instance().request(request);
  }

  void blank(const AudioFrame& like) {
    const std::vector<int16_t> silence(like.size());
    take(silence);
  }

 private:
  std::array<std::vector<int16_t>, 16> kept_;
  size_t next_ = 0;
  Handle source_;
};

template <typename Sink>
class CapturedTrack final : public FfiLocalTrack,
                            public std::enable_shared_from_this<CapturedTrack<Sink>> {
  using Frame = typename Sink::Frame;

 public:
  template <typename... Options>
  explicit CapturedTrack(std::unique_ptr<Capture<Frame>> capture, Options... options)
      : FfiLocalTrack(Sink::kind), capture_(std::move(capture)), sink_(options...) {}
  ~CapturedTrack() override { capture_->stop(); }

  uint64_t beginSending() override {
    track_ = sink_.makeTrack();
    muteSignal_ = std::make_shared<MuteSignal>(track_.id());
    muteSignal_->tell(muted_);
    return track_.id();
  }
  QString deviceId() const override { return capture_->deviceId(); }

  bool isEnabled() const override { return enabled_; }
  void setEnabled(bool enabled) override { enabled_ = enabled; }

  void holdBack(bool held) override { held_ = held; }
  kit::Task<> endSending() override {
    const auto self = this->shared_from_this();
    stop();
    if constexpr (Sink::kind == TrackKind::video) {
      kit::SystemClock clock;
      co_await kit::sleep(clock, afterLastPicture);
      sink_.shrink();
    }
    co_return;
  }

  bool isMuted() const override { return muted_; }
  kit::Task<> setMuted(bool muted, bool keepCapturing) override {
    const auto self = this->shared_from_this();
    if (!muted && !capturing_) co_await restart();
    // Whoever hears of it may open the device at once.
    if (muted && !keepCapturing) stop();
    tellMuted(muted);
  }
  MuteSignal& muteSignal() override { return *muteSignal_; }
  void followServerMute(bool muted) override {
    muteSignal_->follow(muted);
    if (muted == muted_) return;
    muted_ = muted;
    if (muted) stop();
  }

  bool isCapturing() const override { return capturing_; }
  kit::Task<> restart() override {
    const auto self = this->shared_from_this();
    stop();
    capturing_ = true;
    try {
      co_await capture_->start({[this](const Frame& frame) { take(frame); }, [this] { end(); }});
    } catch (...) {
      capturing_ = false;
      throw;
    }
  }
  void stop() override {
    capture_->stop();
    capturing_ = false;
  }

  kit::Task<std::vector<SentStream>> statistics() override {
    pb::FfiRequest request;
    request.mutable_get_stats()->set_track_handle(track_.id());
    const Event answer = co_await Library::instance().call(std::move(request));
    if (answer->get_stats().has_error()) throw MediaError(answer->get_stats().error());
    co_return sentStreams(answer->get_stats());
  }

 private:
  void take(const Frame& frame) {
    Sink::feedOf(*this).send(frame);
    if (muted_) return;
    try {
      pass(frame);
    } catch (const MediaError&) {
      // The library refuses frames of a track that is being taken down: nothing is lost.
    }
  }

  void pass(const Frame& frame) {
    const bool isOpen = enabled_ && !held_;
    if (isOpen)
      sink_.take(frame);
    else if (Sink::kind == TrackKind::audio || !blanked_)
      sink_.blank(frame);
    blanked_ = !isOpen;
  }

  void tellMuted(bool muted) {
    if (muteSignal_) muteSignal_->tell(muted);
    if (muted_.exchange(muted) != muted) muteChoices().send(muted);
  }

  void end() {
    const auto self = this->shared_from_this();
    stop();
    ended().send(true);
  }

  std::unique_ptr<Capture<Frame>> capture_;
  Sink sink_;
  Handle track_;
  std::shared_ptr<MuteSignal> muteSignal_;
  std::atomic<bool> enabled_ = true;
  std::atomic<bool> held_ = false;
  std::atomic<bool> muted_ = false;
  bool blanked_ = false;
  bool capturing_ = false;
};

}  // namespace

kit::Task<std::shared_ptr<LocalTrack>> openVideoTrack(std::unique_ptr<VideoCapture> capture,
                                                      VideoSourceOptions options) {
  const auto track = std::make_shared<CapturedTrack<VideoSink>>(std::move(capture), options);
  co_await track->restart();
  co_return track;
}

kit::Task<std::shared_ptr<LocalTrack>> openAudioTrack(std::unique_ptr<AudioCapture> capture) {
  const auto track = std::make_shared<CapturedTrack<AudioSink>>(std::move(capture));
  co_await track->restart();
  co_return track;
}

}  // namespace media::ffi

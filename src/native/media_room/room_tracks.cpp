/*
 * Translates between the media room's tracks and those of the engines. track() wraps what it finds
 * under an id in a Listened adapter, which converts each frame on its way to a sink.
 * createVideoTrack() goes the other way: its Screen turns given frames into media frames and shows
 * them on a track added to the directory. Each call of track() makes a new adapter, so callers
 * compare origin and keep the adapter while they listen.
 */
#include "native/media_room/room_tracks.h"

#include "native/pixels/bgra.h"

namespace native {
namespace {

VideoFrame fromPacked(const media::VideoFrame& frame) {
  QImage image = frame.toImage();
  // Lines with gaps between them.
  if (image.bytesPerLine() != image.width() * 4) image = image.copy();
  // bgraToI420() takes no stride and expects width * 4 bytes per line, hence the copy above. Its
  // result has planes of its own, so the image may end here.
  return bgraToI420(image.constBits(), image.width(), image.height());
}

VideoFrame fromPlanar(const media::VideoFrame& frame) {
  // The plane pointers are borrowed; the media frame kept in planes holds their memory for as long
  // as a copy of the result lives.
  return {.width = frame.size().width(),
          .height = frame.size().height(),
          .y = frame.plane(0).data,
          .u = frame.plane(1).data,
          .v = frame.plane(2).data,
          .strideY = frame.plane(0).stride,
          .strideU = frame.plane(1).stride,
          .strideV = frame.plane(2).stride,
          .planes = std::make_shared<const media::VideoFrame>(frame)};
}

VideoFrame fromMedia(const media::VideoFrame& frame) {
  // The result counts as empty, which is how sinks such as RecordingVideoTap know to skip it.
  if (frame.isNull()) return {};
  const bool packed = frame.format() == media::VideoFrame::Format::bgra;
  VideoFrame result = packed ? fromPacked(frame) : fromPlanar(frame);
  // Set here for both ways, since a converted frame comes back without rotation and time.
  result.rotation = frame.rotation();
  result.timestampUs = frame.timestampUs();
  return result;
}

media::VideoFrame toMedia(const VideoFrame& frame) {
  const media::VideoFrame::Planes planes{
      {{frame.y, frame.strideY}, {frame.u, frame.strideU}, {frame.v, frame.strideV}}};
  // Passing frame.planes along lets the wrapped frame hold on to the memory it points into.
  return media::VideoFrame::wrap(media::VideoFrame::Format::i420, {frame.width, frame.height},
                                 planes, frame.planes)
      .with(frame.rotation, frame.timestampUs);
}

// What the user has muted is for nobody's ears, even while the device still runs.
bool isForOthers(const media::Track& track) {
  // Null for a track that is not local, and such a track always passes.
  const auto* own = dynamic_cast<const media::LocalTrack*>(&track);
  return !own || (own->isEnabled() && !own->isMuted());
}

void deliver(VideoSink& sink, const media::VideoFrame& frame) { sink.onFrame(fromMedia(frame)); }
void deliver(AudioSink& sink, const media::AudioFrame& frame) {
  const int channels = frame.channels();
  // The size counts the samples of all channels: 960 of them in 2 channels are 480 frames.
  sink.onAudio({frame.data(), 16, media::soundRate, channels,
                static_cast<int>(frame.size()) / channels});
}

template <typename Base, typename Sink, typename Frame>
class Listened final : public Base {
 public:
  Listened(std::shared_ptr<media::Track> track, media::Feed<Frame>& feed)
      : track_(std::move(track)), feed_(feed) {}

  void addSink(Sink* sink) override {
    // Muting is checked for each frame, so it takes effect without listening anew. Adding the same
    // sink again replaces its tap.
    taps_[sink] = feed_.listen([track = track_.get(), sink](const Frame& frame) {
      if (isForOthers(*track)) deliver(*sink, frame);
    });
  }
  void removeSink(Sink* sink) override { taps_.erase(sink); }

 private:
  const std::shared_ptr<media::Track> track_;
  media::Feed<Frame>& feed_;
  // Declared last and so destroyed first, while the track that the callbacks point to is still
  // held.
  std::map<Sink*, media::Tap> taps_;
};

class Screen final : public VideoSink {
 public:
  void onFrame(const VideoFrame& frame) override { track->show(toMedia(frame)); }
  const std::shared_ptr<media::PictureTrack> track = std::make_shared<media::PictureTrack>();
};

}  // namespace

MediaTrack RoomTracks::track(const std::string& id) const {
  // directory_ is used unchecked here and in the methods below, so isReady() must hold first.
  const auto found = directory_->find(QString::fromStdString(id));
  if (!found) return {};
  if (found->kind() == media::TrackKind::video)
    return {.video = std::make_shared<Listened<VideoTrack, VideoSink, media::VideoFrame>>(
                found, found->pictures()),
            .origin = found.get()};
  return {.audio = std::make_shared<Listened<AudioTrack, AudioSink, media::AudioFrame>>(
              found, found->sound()),
          .origin = found.get()};
}

std::shared_ptr<VideoSink> RoomTracks::createVideoTrack(const std::string& id) {
  const auto screen = std::make_shared<Screen>();
  directory_->add(QString::fromStdString(id), screen->track);
  return screen;
}

void RoomTracks::removeVideoTrack(const std::string& id) {
  directory_->remove(QString::fromStdString(id));
}

}  // namespace native

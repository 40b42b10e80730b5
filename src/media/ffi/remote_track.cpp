#include "media/ffi/convert.h"
#include "media/ffi/tracks.h"

namespace media::ffi {

FfiRemoteTrack::FfiRemoteTrack(const pb::OwnedTrack& track, TrackSource source)
    : RemoteTrack(track.info().kind() == pb::KIND_VIDEO ? TrackKind::video : TrackKind::audio),
      track_(track.handle()) {
  openStream(source == TrackSource::screenShareAudio ? 2 : 1);  // a voice comes from one place
}

FfiRemoteTrack::~FfiRemoteTrack() { Library::instance().onStream(stream_.id(), nullptr); }

void FfiRemoteTrack::openStream(int channels) {
  Library& library = Library::instance();
  pb::FfiRequest request;
  if (kind() == TrackKind::video) {
    auto* const stream = request.mutable_new_video_stream();
    stream->set_track_handle(track_.id());
    stream->set_type(pb::VIDEO_STREAM_NATIVE);
    stream->set_normalize_stride(false);
    stream->set_queue_size_frames(2);
    stream_ = Handle(library.request(request).new_video_stream().stream().handle());
    library.onStream(stream_.id(), [this](const pb::FfiEvent& event) {
      if (event.video_stream_event().has_frame_received())
        takeVideo(event.video_stream_event().frame_received());
    });
    return;
  }
  auto* const stream = request.mutable_new_audio_stream();
  stream->set_track_handle(track_.id());
  stream->set_type(pb::AUDIO_STREAM_NATIVE);
  stream->set_sample_rate(soundRate);
  stream->set_num_channels(channels);
  stream_ = Handle(library.request(request).new_audio_stream().stream().handle());
  library.onStream(stream_.id(), [this](const pb::FfiEvent& event) {
    if (event.audio_stream_event().has_frame_received())
      takeAudio(event.audio_stream_event().frame_received().frame());
  });
}

void FfiRemoteTrack::takeVideo(const pb::VideoFrameReceived& received) {
  auto keeper = std::make_shared<const Handle>(received.buffer().handle());
  const auto& info = received.buffer().info();
  if (info.type() != pb::I420 || info.components_size() < 3) return;
  VideoFrame::Planes planes;
  for (int i = 0; i < 3; ++i)
    planes[i] = {reinterpret_cast<const uint8_t*>(info.components(i).data_ptr()),
                 static_cast<int>(info.components(i).stride())};
  const QSize size(static_cast<int>(info.width()), static_cast<int>(info.height()));
  const auto frame = VideoFrame::wrap(VideoFrame::Format::i420, size, planes, std::move(keeper));
  pictures().send(frame.with(90 * received.rotation(), received.timestamp_us()));
}

void FfiRemoteTrack::takeAudio(const pb::OwnedAudioFrameBuffer& received) {
  const Handle owner(received.handle());
  const auto& info = received.info();
  const auto channels = info.num_channels();
  sound().send({{reinterpret_cast<const int16_t*>(info.data_ptr()),
                 size_t{info.samples_per_channel()} * channels},
                static_cast<int>(channels)});
}

void FfiRemoteTrack::setEnabled(bool enabled) {
  pb::FfiRequest request;
  request.mutable_enable_remote_track()->set_track_handle(track_.id());
  request.mutable_enable_remote_track()->set_enabled(enabled);
  Library::instance().request(request);
  enabled_ = enabled;
}

kit::Task<std::optional<ReceivedStream>> FfiRemoteTrack::statistics() {
  pb::FfiRequest request;
  request.mutable_get_stats()->set_track_handle(track_.id());
  const Event answer = co_await Library::instance().call(std::move(request));
  if (answer->get_stats().has_error()) throw MediaError(answer->get_stats().error());
  co_return receivedStream(answer->get_stats());
}

}  // namespace media::ffi

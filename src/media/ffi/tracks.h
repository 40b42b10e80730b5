// Tracks that live in the media library.
#pragma once

#include <atomic>
#include <mutex>

#include "media/capture/capture.h"
#include "media/ffi/library.h"
#include "media/ffi/mute_signal.h"
#include "media/media_client.h"

namespace media::ffi {

class FfiRemoteTrack final : public RemoteTrack {
 public:
  FfiRemoteTrack(const pb::OwnedTrack& track, TrackSource source);
  ~FfiRemoteTrack() override;

  bool isEnabled() const override { return enabled_; }
  void setEnabled(bool enabled) override;
  kit::Task<std::optional<ReceivedStream>> statistics() override;

 private:
  void openStream(int channels);
  void takeVideo(const pb::VideoFrameReceived& received);
  void takeAudio(const pb::OwnedAudioFrameBuffer& received);

  Handle track_;
  Handle stream_;
  bool enabled_ = true;
};

// What publishing needs of every local track.
class FfiLocalTrack : public LocalTrack {
 public:
  using LocalTrack::LocalTrack;
  // Gives the library's own track, a new one for each publication. It lives on the threads of the
  // room that is connected then. Made without a room it would have threads of its own, which can
  // end before the library has let go of it.
  virtual uint64_t beginSending() = 0;
  // Silent and black for a while, whatever the user chooses meanwhile.
  virtual void holdBack(bool held) = 0;
  // Stops, and leaves the encoder small: the library keeps it until the room is left.
  virtual kit::Task<> endSending() = 0;
  // The server muted or unmuted the track.
  virtual void followServerMute(bool muted) = 0;
  Feed<bool>& ended() { return ended_; }
  // What the user chose, told before the library confirms it.
  Feed<bool>& muteChoices() { return muteChoices_; }
  virtual MuteSignal& muteSignal() = 0;

 private:
  Feed<bool> ended_;
  Feed<bool> muteChoices_;
};

struct VideoSourceOptions {
  QSize size;
  bool isScreen = false;
};

// These open the capture and give a track once it runs.
kit::Task<std::shared_ptr<LocalTrack>> openVideoTrack(std::unique_ptr<VideoCapture> capture,
                                                      VideoSourceOptions options);
kit::Task<std::shared_ptr<LocalTrack>> openAudioTrack(std::unique_ptr<AudioCapture> capture);

}  // namespace media::ffi

// The engines for camera backgrounds and for recordings, behind their method channels.
#pragma once

#include "host/method_channel.h"
#include "kit/tasks.h"
#include "native/background_engine/background_effects_channel.h"
#include "native/local_recording/local_recording_channel.h"
#include "native/media_room/room_tracks.h"

namespace host {

class MediaPlugins {
 public:
  // The application puts into the directory what the engines are to see and hear.
  MediaPlugins(Messenger& messenger, std::shared_ptr<media::TrackDirectory> directory);
  ~MediaPlugins();  // Completes the file of a running recording.

 private:
  kit::Task<QVariant> answerEffects(QString method, QVariant arguments);

  Messenger& messenger_;
  native::RoomTracks tracks_;
  const std::shared_ptr<native::BackgroundEffectsChannel> effects_ =
      std::make_shared<native::BackgroundEffectsChannel>(tracks_);
  std::optional<kit::Completer<>> model_;  // Complete when the person model is loaded.
  native::LocalRecordingChannel recording_{tracks_};
};

}  // namespace host

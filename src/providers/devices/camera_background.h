// The background that the user chose for the camera, in a meeting and before one.
#pragma once

#include "data/models/background_effect.h"
#include "kit/state/container.h"
#include "kit/task.h"
#include "media/media_types.h"

namespace media {
class LocalTrack;
class MediaClient;
}  // namespace media

namespace providers {

class CameraBackground : public std::enable_shared_from_this<CameraBackground> {
 public:
  explicit CameraBackground(kit::Ref ref) : ref_(std::move(ref)) {}

  // Takes up the person's choice of an earlier run, once. A plan without backgrounds takes none
  // away: others would see the room of somebody who believes it hidden.
  void restore();
  // Keeps the choice and shows it on every open camera. One that cannot be shown is counted in
  // data::backgroundEffectFailuresProvider and stays chosen.
  kit::Task<> setBackgroundEffect(data::BackgroundEffect effect);

  // What a camera is opened with.
  kit::Task<media::VideoProcessor> processor();
  kit::Task<std::shared_ptr<media::LocalTrack>> openCamera(
      std::shared_ptr<media::MediaClient> client, media::CameraOptions options);

 private:
  void choose(data::BackgroundEffect effect);

  kit::Ref ref_;
};

extern const kit::Provider<std::shared_ptr<CameraBackground>> cameraBackgroundProvider;
// The plan includes them, or the present person has had one: who tries none can go back.
extern const kit::Provider<bool> backgroundsOfferedProvider;

}  // namespace providers

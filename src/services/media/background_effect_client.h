// Camera backgrounds as the application sees them: which one is chosen is kept here, the pictures
// are worked on by the host's engine.
//
//   const auto effects = ref.read(backgroundEffectServiceProvider);
//   client->openCamera({.processor = co_await effects->createProcessor(effect)});
//   co_await effects->updateActiveEffect(other);  // while the camera runs
#pragma once

#include "data/models/background_effect.h"
#include "host/messenger_provider.h"
#include "media/track_directory.h"
#include "storage/storage_service.h"

namespace services {

// Shared with the host. Null where no host is.
extern const kit::Cell<std::shared_ptr<media::TrackDirectory>> trackDirectoryProvider;

class NativeBackgroundEffectBackend;

class BackgroundEffectService {
 public:
  using Effect = data::BackgroundEffect;

  explicit BackgroundEffectService(kit::Ref ref);

  bool isSupported() const;

  // The present person's effect of an earlier run; a blur when its picture is gone.
  Effect loadSavedEffect() const;
  void saveEffect(const Effect& effect) const;

  // What one camera is opened with. A refusal of the engine is counted in
  // backgroundEffectFailuresProvider and leaves the camera's own picture. Without an effect it
  // costs nothing, and the camera can take one up later.
  kit::Task<media::VideoProcessor> createProcessor(Effect effect) const;
  // Changes the effect of every camera opened so. False when one refused or none is open.
  kit::Task<bool> updateActiveEffect(Effect effect) const;

 private:
  void forgetUnused() const;

  std::shared_ptr<StorageService> storage_;
  std::shared_ptr<NativeBackgroundEffectBackend> backend_;
};

extern const kit::Provider<std::shared_ptr<BackgroundEffectService>>
    backgroundEffectServiceProvider;

}  // namespace services

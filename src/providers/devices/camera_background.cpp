#include "providers/devices/camera_background.h"

#include "kit/log.h"
#include "media/media_client.h"
#include "providers/account/plan_limits.h"
#include "providers/joining/pre_meeting_preferences.h"
#include "services/media/background_effect_client.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

// Whether the present person has taken up an earlier choice or made another.
const kit::Cell<bool> backgroundChosenProvider{"backgroundChosen"};
const kit::Cell<bool> hadBackgroundProvider{"hadBackground"};

}  // namespace

void CameraBackground::choose(data::BackgroundEffect effect) {
  ref_.set(backgroundChosenProvider, true);
  if (effect.type != data::BackgroundEffectType::none) ref_.set(hadBackgroundProvider, true);
  auto preferences = ref_.read(preMeetingPreferencesProvider);
  preferences.backgroundEffect = std::move(effect);
  ref_.set(preMeetingPreferencesProvider, preferences);
}

void CameraBackground::restore() {
  if (ref_.read(backgroundChosenProvider)) return;
  choose(ref_.read(services::backgroundEffectServiceProvider)->loadSavedEffect());
}

kit::Task<> CameraBackground::setBackgroundEffect(data::BackgroundEffect effect) {
  const auto kept = shared_from_this();
  choose(effect);
  const auto effects = ref_.read(services::backgroundEffectServiceProvider);
  effects->saveEffect(effect);
  co_await effects->updateActiveEffect(effect);
}

kit::Task<media::VideoProcessor> CameraBackground::processor() {
  const auto kept = shared_from_this();
  try {
    restore();
    const auto effect = ref_.read(preMeetingPreferencesProvider).backgroundEffect;
    const auto effects = ref_.read(services::backgroundEffectServiceProvider);
    co_return co_await effects->createProcessor(effect);
  } catch (const std::exception&) {
    kit::logWarning(u"Unable to create background-effect processor. Using raw camera track. "_s +
                    kit::currentErrorText());
  }
  co_return nullptr;
}

kit::Task<std::shared_ptr<media::LocalTrack>> CameraBackground::openCamera(
    std::shared_ptr<media::MediaClient> client, media::CameraOptions options) {
  const auto kept = shared_from_this();
  options.processor = co_await processor();
  co_return co_await client->openCamera(options);
}

const kit::Provider<std::shared_ptr<CameraBackground>> cameraBackgroundProvider{
    "cameraBackground",
    [](kit::Ref ref) { return std::make_shared<CameraBackground>(std::move(ref)); }};
const kit::Provider<bool> backgroundsOfferedProvider{
    "backgroundsOffered", [](kit::Ref ref) {
      const bool includes = ref.watch(planAllowsVirtualBackgroundProvider);
      return ref.watch(hadBackgroundProvider) || includes;
    }};

}  // namespace providers

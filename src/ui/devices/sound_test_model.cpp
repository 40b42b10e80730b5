#include "ui/devices/sound_test_model.h"

#include "kit/tasks.h"
#include "providers/devices/device_providers.h"
#include "providers/joining/pre_meeting_preferences.h"

using namespace Qt::StringLiterals;

namespace ui {

void SoundTestModel::start() {
  follow(services::micTestProvider, [this](const services::MicTestState& state) {
    microphone_ = state;
    Q_EMIT changed();
  });
  // Another microphone is heard at once.
  follow(providers::preMeetingPreferencesProvider, [this](const auto& chosen) {
    if (microphone_.running)
      container().holder(services::micTestProvider)->switchDevice(chosen.micDeviceId);
  });
}

QVariantList SoundTestModel::levels() const {
  QVariantList levels;
  for (const auto level : microphone_.bandLevels) levels += double(level);
  return levels;
}

void SoundTestModel::toggleMicrophone() {
  const auto chosen = container().read(providers::preMeetingPreferencesProvider);
  container().holder(services::micTestProvider)->toggle(chosen.micDeviceId);
}

void SoundTestModel::playSound() {
  if (!playing_) kit::spawn(play(), u"[devices] testing the speaker"_s);
}

kit::Task<> SoundTestModel::play() {
  const auto open = life();
  playing_ = true;
  Q_EMIT changed();
  const auto output = container().read(providers::selectedAudioOutputProvider);
  co_await container().read(services::playSpeakerTestProvider)(output.value_or(QString()));
  if (!open) co_return;
  playing_ = false;
  Q_EMIT changed();
}

}  // namespace ui

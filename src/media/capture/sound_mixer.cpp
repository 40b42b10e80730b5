#include "media/capture/sound_mixer.h"

#include <algorithm>
#include <array>

namespace media {

namespace {

constexpr size_t startLevel = 3 * soundStep;
constexpr size_t highestLevel = 10 * soundStep;

}  // namespace

Tap SoundMixer::play(Feed<AudioFrame>& sound) {
  const auto source = std::make_shared<Source>();
  {
    const std::lock_guard lock(state_->mutex);
    state_->sources.push_back(source);
  }
  auto tap = std::make_shared<Tap>(sound.listen([state = state_, source](const AudioFrame& frame) {
    const std::lock_guard lock(state->mutex);
    source->take(frame);
  }));
  return Tap([state = state_, source, tap] {
    tap->end();
    const std::lock_guard lock(state->mutex);
    std::erase(state->sources, source);
  });
}

size_t SoundMixer::sourceCount() const {
  const std::lock_guard lock(state_->mutex);
  return state_->sources.size();
}

void SoundMixer::read(std::span<int16_t, soundStep> out) {
  std::array<int, soundStep> sum{};
  {
    const std::lock_guard lock(state_->mutex);
    for (const auto& source : state_->sources) source->addTo(sum);
  }
  std::ranges::transform(sum, out.begin(), [](int value) {
    return static_cast<int16_t>(std::clamp(value, -32768, 32767));
  });
  heard_.send(out);
}

void SoundMixer::Source::take(AudioFrame frame) {
  waiting.insert(waiting.end(), frame.begin(), frame.end());
  if (waiting.size() > highestLevel) waiting.erase(waiting.begin(), waiting.end() - startLevel);
  if (waiting.size() >= startLevel) running = true;
}

void SoundMixer::Source::addTo(std::span<int> sum) {
  if (!running) return;
  const size_t count = std::min(sum.size(), waiting.size());
  for (size_t i = 0; i < count; ++i) sum[i] += waiting[i];
  waiting.erase(waiting.begin(), waiting.begin() + static_cast<std::ptrdiff_t>(count));
  if (waiting.empty()) running = false;
}

}  // namespace media

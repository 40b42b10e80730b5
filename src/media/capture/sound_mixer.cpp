#include "media/capture/sound_mixer.h"

#include <algorithm>
#include <array>

namespace media {

namespace {

constexpr size_t startLevel = 3 * soundStep;
constexpr int leastLevel = 2 * soundStep;
// More than that is there only after this program or the other one stood still.
constexpr size_t highest = 25 * soundStep;
constexpr int stepsBetweenLooks = 50;
constexpr int mostExtra = soundStep / 100;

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
  if (waiting.size() > highest) forget(highest);
  if (waiting.size() >= startLevel) running = true;
}

void SoundMixer::Source::forget(size_t kept) {
  waiting.erase(waiting.begin(), waiting.end() - static_cast<std::ptrdiff_t>(kept));
}

void SoundMixer::Source::adjust() {
  least = std::min(least, waiting.size());
  if (++steps < stepsBetweenLooks) return;
  const int excess = static_cast<int>(least) - leastLevel;
  extra = std::clamp(excess / (2 * stepsBetweenLooks), -mostExtra, mostExtra);
  least = SIZE_MAX;
  steps = 0;
}

void SoundMixer::Source::addTo(std::span<int> sum) {
  if (!running) return;
  if (waiting.size() >= highest) forget(startLevel);
  adjust();
  const size_t wanted = sum.size() + extra;
  const bool isEnough = waiting.size() >= wanted;
  const size_t count = isEnough ? wanted : std::min(waiting.size(), sum.size());
  const size_t filled = isEnough ? sum.size() : count;
  // The samples that are there, drawn out or pressed together evenly.
  for (size_t i = 0; i < filled; ++i) {
    const size_t place = i * count, at = place / filled, rest = place % filled;
    const int now = waiting[at], next = waiting[std::min(at + 1, waiting.size() - 1)];
    sum[i] += now + (next - now) * static_cast<int>(rest) / static_cast<int>(filled);
  }
  waiting.erase(waiting.begin(), waiting.begin() + static_cast<std::ptrdiff_t>(count));
  if (waiting.empty()) running = false;
}

}  // namespace media

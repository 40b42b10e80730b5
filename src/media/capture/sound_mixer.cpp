#include "media/capture/sound_mixer.h"

#include <algorithm>
#include <array>
#include <climits>

namespace media {

namespace {

// A loudspeaker that has less left gets what there is.
constexpr int lowest = 4 * soundStep;
// What a source should be ahead at the least. Where sound arrives evenly that is all the delay.
constexpr int target = 6 * soundStep;
// So much is there only after this program stood still.
constexpr int highest = 30 * soundStep;
constexpr int looksToJudge = 100;
constexpr int mostExtra = soundStep / 100;

int16_t limited(int value) { return static_cast<int16_t>(std::clamp(value, -32768, 32767)); }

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

bool SoundMixer::read(Step out, int left) {
  std::array<int, 2 * soundStep> sum{};
  {
    const std::lock_guard lock(state_->mutex);
    const auto& sources = state_->sources;
    for (const auto& source : sources) source->look(left);
    if (left >= lowest && (std::ranges::none_of(sources, &Source::isRunning) ||
                           std::ranges::any_of(sources, &Source::isLate)))
      return false;
    for (const auto& source : sources) source->addTo(sum);
  }
  std::ranges::transform(sum, out.begin(), limited);
  return true;
}

// --- Source ---

void SoundMixer::Source::take(const AudioFrame& frame) {
  const size_t channels = frame.channels();
  for (size_t i = 0; i + channels <= frame.size(); i += channels)
    waiting_.push_back({frame[i], frame[i + channels - 1]});
  if (size() > highest) forget(highest);
}

void SoundMixer::Source::forget(int kept) {
  waiting_.erase(waiting_.begin(), waiting_.end() - kept);
}

void SoundMixer::Source::look(int left) {
  if (size() >= highest) forget(rest_ = target);
  if (!isRunning_) {
    isRunning_ = size() >= soundStep && size() + left >= target;
    rest_ = size();
    least_ = INT_MAX;
    looks_ = extra_ = 0;
    return;
  }
  least_ = std::min(least_, left + rest_);
  if (++looks_ < looksToJudge) return;
  extra_ = std::clamp((least_ - target) / looksToJudge, -mostExtra, mostExtra);
  least_ = INT_MAX;
  looks_ = 0;
}

void SoundMixer::Source::addTo(std::span<int, 2 * soundStep> sum) {
  if (!isRunning_) return;
  const bool isWhole = !isLate();
  const int count = isWhole ? soundStep + extra_ : std::min(size(), soundStep);
  const int length = isWhole ? soundStep : count;
  // The samples of the step, drawn out or pressed together evenly.
  for (int i = 0; i < length; ++i) {
    const int at = i * count / length, part = i * count % length;
    const Pair now = waiting_[at], next = waiting_[std::min(at + 1, size() - 1)];
    sum[2 * i] += now.left + (next.left - now.left) * part / length;
    sum[2 * i + 1] += now.right + (next.right - now.right) * part / length;
  }
  waiting_.erase(waiting_.begin(), waiting_.begin() + count);
  rest_ = size();
  isRunning_ = isWhole;
}

}  // namespace media

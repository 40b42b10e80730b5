#include "native/local_recording/media_sources.h"

#include <algorithm>

namespace native {

void FrameSlot::store(const VideoFrame& frame) {
  const std::lock_guard lock(lock_);
  frame_ = frame;
}

VideoFrame FrameSlot::frame() const {
  const std::lock_guard lock(lock_);
  return frame_;
}

void AudioQueue::push(const std::int16_t* samples, int sampleRate, int channels, int frames) {
  constexpr std::size_t limit = 12 * 2 * MediaSources::sampleRate;
  if (!samples || frames <= 0 || channels <= 0 || sampleRate <= 0) return;
  const double step = static_cast<double>(sampleRate) / MediaSources::sampleRate;
  const auto count = std::int64_t{frames} * MediaSources::sampleRate / sampleRate;

  // Less than this is only sound that comes in uneven pieces.
  constexpr std::int64_t longestGap = 2 * MediaSources::sampleRate / 5;
  constexpr std::int64_t perMillisecond = 2 * MediaSources::sampleRate / 1000;
  const auto due = std::chrono::duration_cast<std::chrono::milliseconds>(due_()).count();

  const std::lock_guard lock(lock_);
  const auto missing =
      due * perMillisecond - static_cast<std::int64_t>(samples_.size()) - 2 * count;
  if (missing > longestGap)
    samples_.resize(samples_.size() + std::min<std::size_t>(missing / 2 * 2, limit));
  for (std::int64_t i = 0; i < count; ++i) {
    const double position = static_cast<double>(i) * step;
    const int first = std::min(static_cast<int>(position), frames - 1);
    const int second = std::min(first + 1, frames - 1);
    const double weight = position - first;
    const auto between = [&](int channel) {
      const double value =
          samples[static_cast<std::size_t>(first) * channels + channel] * (1 - weight) +
          samples[static_cast<std::size_t>(second) * channels + channel] * weight;
      return static_cast<std::int16_t>(value);
    };
    const std::int16_t left = between(0);
    samples_.push_back(left);
    samples_.push_back(channels > 1 ? between(1) : left);
  }
  trim(limit);
}

void AudioQueue::addTo(std::int32_t* sums, std::size_t count) {
  const std::lock_guard lock(lock_);
  const auto end = samples_.begin() + static_cast<std::ptrdiff_t>(std::min(count, samples_.size()));
  for (auto sample = samples_.begin(); sample != end; ++sample) *sums++ += *sample;
  samples_.erase(samples_.begin(), end);
}

void AudioQueue::keepNewest(std::size_t samples) {
  const std::lock_guard lock(lock_);
  trim(samples);
}

void AudioQueue::trim(std::size_t samples) {
  if (samples_.size() > samples)
    samples_.erase(samples_.begin(), samples_.end() - static_cast<std::ptrdiff_t>(samples));
}

std::size_t AudioQueue::size() const {
  const std::lock_guard lock(lock_);
  return samples_.size();
}

std::shared_ptr<FrameSlot> MediaSources::videoSlot(const std::string& trackId) {
  const std::lock_guard lock(lock_);
  auto& slot = slots_[trackId];
  if (!slot) slot = std::make_shared<FrameSlot>();
  return slot;
}

std::shared_ptr<AudioQueue> MediaSources::audioQueue(const std::string& trackId) {
  const std::lock_guard lock(lock_);
  auto& queue = queues_[trackId];
  if (!queue) queue = std::make_shared<AudioQueue>(due_);
  return queue;
}

void MediaSources::removeVideoSlot(const std::string& trackId) {
  const std::lock_guard lock(lock_);
  slots_.erase(trackId);
}

void MediaSources::removeAudioQueue(const std::string& trackId) {
  const std::lock_guard lock(lock_);
  queues_.erase(trackId);
}

VideoFrame MediaSources::frame(const std::string& trackId) const {
  const std::lock_guard lock(lock_);
  const auto slot = slots_.find(trackId);
  return slot == slots_.end() ? VideoFrame{} : slot->second->frame();
}

void MediaSources::mixBlock(AudioBlock& block) {
  std::array<std::int32_t, std::tuple_size_v<AudioBlock>> sums{};
  {
    const std::lock_guard lock(lock_);
    for (const auto& [id, queue] : queues_) queue->addTo(sums.data(), sums.size());
  }
  for (std::size_t i = 0; i < block.size(); ++i)
    block[i] = static_cast<std::int16_t>(std::clamp(sums[i], -32768, 32767));
}

void MediaSources::keepNewestSound(std::chrono::milliseconds length) {
  const std::lock_guard lock(lock_);
  const auto samples = static_cast<std::size_t>(length.count()) * 2 * sampleRate / 1000;
  for (const auto& [id, queue] : queues_) queue->keepNewest(samples);
}

void MediaSources::clear() {
  keepNewestSound({});
  const std::lock_guard lock(lock_);
  for (const auto& [id, slot] : slots_) slot->store({});
}

}  // namespace native

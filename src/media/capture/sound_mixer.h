// Adds up the sounds of a room, in steps of 10 ms.
#pragma once

#include <deque>
#include <mutex>
#include <span>
#include <vector>

#include "media/feed.h"
#include "media/frames.h"

namespace media {

class SoundMixer {
 public:
  // Adds a source until the tap ends.
  Tap play(Feed<AudioFrame>& sound);
  size_t sourceCount() const;

  // The next step, silence where a source has nothing. Tells it to those who hear.
  void read(std::span<int16_t, soundStep> out);
  Feed<AudioFrame>& heard() { return heard_; }

 private:
  // Smooths the uneven arrival of one source. What it has in store at the least is held near a
  // target by playing a few samples more or fewer in a step, which nobody hears.
  struct Source {
    std::deque<int16_t> waiting;
    bool running = false;
    size_t least = SIZE_MAX;  // in store since the last look
    int steps = 0;            // since then
    int extra = 0;            // samples that a step takes beyond its own

    void take(AudioFrame frame);
    void addTo(std::span<int> sum);
    void forget(size_t kept);
    void adjust();
  };
  struct State {
    mutable std::mutex mutex;
    std::vector<std::shared_ptr<Source>> sources;
  };

  std::shared_ptr<State> state_ = std::make_shared<State>();
  Feed<AudioFrame> heard_;
};

}  // namespace media

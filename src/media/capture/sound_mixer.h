// Adds up the sounds of a room for a loudspeaker, in steps of 10 ms.
#pragma once

#include <mutex>
#include <span>
#include <vector>

#include "media/feed.h"
#include "media/frames.h"

namespace media {

class SoundMixer {
 public:
  using Step = std::span<int16_t, 2 * soundStep>;  // left and right in turn

  // Adds a source until the tap ends.
  Tap play(Feed<AudioFrame>& sound);
  size_t sourceCount() const;

  // The next step for a loudspeaker that has so many samples left to play, silence where a source
  // has nothing. False: a source is late and the loudspeaker can wait.
  bool read(Step out, int left);

 private:
  struct Pair {
    int16_t left, right;
  };
  // One source, whose sound arrives unevenly. What it is ahead, here and in the loudspeaker, is
  // held near a target by playing a few samples more or fewer in a step, which nobody hears.
  class Source {
   public:
    void take(const AudioFrame& frame);
    // Before each step: the loudspeaker has so much left.
    void look(int left);
    bool isLate() const { return isRunning_ && size() < soundStep + extra_; }
    bool isRunning() const { return isRunning_; }
    void addTo(std::span<int, 2 * soundStep> sum);

   private:
    int size() const { return static_cast<int>(waiting_.size()); }
    void forget(int kept);

    std::vector<Pair> waiting_;
    bool isRunning_ = false;
    int rest_ = 0;   // what the last step left here
    int least_ = 0;  // ahead since the last judgement
    int looks_ = 0;  // since then
    int extra_ = 0;  // samples that a step takes beyond its own
  };
  struct State {
    mutable std::mutex mutex;
    std::vector<std::shared_ptr<Source>> sources;
  };

  std::shared_ptr<State> state_ = std::make_shared<State>();
};

}  // namespace media

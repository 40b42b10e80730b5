// Cleans a microphone's sound: echo, noise, level.
#pragma once

#include "media/ffi/library.h"
#include "media/media_types.h"

namespace media::ffi {

class AudioProcessor {
 public:
  explicit AudioProcessor(const MicrophoneOptions& options);

  // Both take whole steps of 10 ms and may run on different threads.
  void clean(std::span<int16_t> captured);
  // What the loudspeaker plays: the echo to remove.
  void hear(AudioFrame played);

 private:
  Handle processor_;
};

}  // namespace media::ffi

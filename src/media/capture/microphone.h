// Sound of a microphone, cleaned of echo and noise.
#pragma once

#include "media/capture/audio_output.h"
#include "media/capture/capture.h"
#include "media/media_types.h"

namespace media {

std::unique_ptr<AudioCapture> makeMicrophone(MicrophoneOptions options,
                                             std::shared_ptr<AudioOutput> output);

}  // namespace media

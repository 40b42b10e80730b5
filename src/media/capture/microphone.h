// Sound of a microphone, cleaned of echo and noise.
#pragma once

#include "media/capture/capture.h"
#include "media/media_types.h"

namespace media {

std::unique_ptr<AudioCapture> makeMicrophone(MicrophoneOptions options);

}  // namespace media

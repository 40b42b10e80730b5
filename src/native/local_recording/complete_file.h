// FFmpeg can end without an error although the disk was full. The file itself tells.
#pragma once

#include <string>

namespace native {

// Whether an MP4 file made of fragments has its end, and nothing is missing before it.
bool isCompleteRecording(const std::string& path);

}  // namespace native

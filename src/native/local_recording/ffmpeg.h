// The program that writes the file: where it is and how it is called.
#pragma once

#include <string>
#include <vector>

namespace native {

struct RecorderConfig {
  int width = 1280;
  int height = 720;
  int fps = 15;
  int videoBitrate = 2'500'000;
  int audioBitrate = 128'000;
  std::string ffmpegPath;
  std::string outputPath;
  std::string encoder = "libx264";
};

// The best encoder that this FFmpeg has; asking it takes a moment.
std::string findEncoder(const std::string& ffmpegPath);

// Beside this program, then in VELK_FFMPEG, then in PATH; empty when there is none.
std::string findFfmpeg();

// Pictures come on standard input, sound on descriptor 3.
std::vector<std::string> buildArguments(const RecorderConfig& config);

}  // namespace native

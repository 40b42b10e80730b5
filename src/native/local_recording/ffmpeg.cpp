#include "native/local_recording/ffmpeg.h"

#include <QProcess>
#include <QStringList>

#include <unistd.h>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <sstream>

namespace native {
namespace {

bool isProgram(const std::filesystem::path& path) {
  std::error_code failed;
  return std::filesystem::is_regular_file(path, failed) && access(path.c_str(), X_OK) == 0;
}

// What single encoders need beyond the common arguments.
const std::map<std::string, std::vector<std::string>> encoderArguments = {
    // Light enough to keep up beside a meeting, and no picture waits for a later one.
    {"libx264", {"-preset", "veryfast", "-bf", "0"}},
    {"libopenh264", {"-rc_mode", "bitrate", "-allow_skip_frames", "1"}},
};

}  // namespace

std::string findFfmpeg() {
  std::error_code failed;
  const std::filesystem::path self = std::filesystem::read_symlink("/proc/self/exe", failed);
  if (!failed && isProgram(self.parent_path() / "ffmpeg")) return self.parent_path() / "ffmpeg";
  if (const char* chosen = std::getenv("VELK_FFMPEG"); chosen && isProgram(chosen)) return chosen;
  std::istringstream folders(std::getenv("PATH") ? std::getenv("PATH") : "");
  for (std::string folder; std::getline(folders, folder, ':');)
    if (!folder.empty() && isProgram(std::filesystem::path(folder) / "ffmpeg"))
      return std::filesystem::path(folder) / "ffmpeg";
  return {};
}

std::string findEncoder(const std::string& ffmpegPath) {
  QProcess ffmpeg;
  ffmpeg.setStandardInputFile(QProcess::nullDevice());
  ffmpeg.setStandardErrorFile(QProcess::nullDevice());
  ffmpeg.start(QString::fromStdString(ffmpegPath),
               {QStringLiteral("-hide_banner"), QStringLiteral("-encoders")});
  ffmpeg.waitForFinished(5000);
  const auto words = ffmpeg.readAllStandardOutput().simplified().split(' ');
  // The last one plays less widely, but every FFmpeg has it.
  for (const char* name : {"libx264", "libopenh264", "mpeg4"})
    if (words.contains(name)) return name;
  return RecorderConfig().encoder;
}

std::vector<std::string> buildArguments(const RecorderConfig& config) {
  const auto text = [](int number) { return std::to_string(number); };
  // The formats are told, so nothing is to be probed: FFmpeg would wait for more sound than there
  // is.
  // clang-format off
  std::vector<std::string> arguments = {
      config.ffmpegPath, "-hide_banner", "-nostdin", "-loglevel", "warning", "-y",
      "-probesize", "32", "-f", "rawvideo", "-pix_fmt", "yuv420p",
      "-s", text(config.width) + "x" + text(config.height), "-r", text(config.fps), "-i", "pipe:0",
      "-probesize", "32", "-thread_queue_size", "256",
      "-f", "s16le", "-ar", "48000", "-ac", "2", "-i", "pipe:3",
      "-map", "0:v", "-map", "1:a",
      "-c:v", config.encoder, "-b:v", text(config.videoBitrate), "-pix_fmt", "yuv420p",
      "-colorspace", "smpte170m", "-color_range", "tv",  // Players guess others at this size.
      "-g", text(2 * config.fps)};
  // clang-format on
  if (const auto more = encoderArguments.find(config.encoder); more != encoderArguments.end())
    arguments.insert(arguments.end(), more->second.begin(), more->second.end());
  // Fragments: whatever was written stays playable, however the recording ends.
  for (const std::string& argument :
       {std::string("-c:a"), std::string("aac"), std::string("-b:a"), text(config.audioBitrate),
        std::string("-movflags"), std::string("frag_keyframe+empty_moov+default_base_moof"),
        std::string("-frag_duration"), std::string("2000000"), std::string("-flush_packets"),
        std::string("1"), std::string("-f"), std::string("mp4"), config.outputPath})
    arguments.push_back(argument);
  return arguments;
}

}  // namespace native

// FFmpeg can end without an error although the disk was full, and with one although most of the
// recording is there. The file itself tells.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>

namespace native {

struct RecordedFile {
  bool complete = false;        // Everything is there, up to the index at the end.
  double seconds = 0;           // What plays: all whole fragments.
  std::uint64_t wholeSize = 0;  // Where the last of them ends.
};

// Reads an MP4 file made of fragments. Never fails: what cannot be read holds nothing.
RecordedFile readRecordedFile(const std::string& path);

// Whether nothing more can be recorded into this folder.
bool isDiskFull(const std::filesystem::path& folder);

}  // namespace native

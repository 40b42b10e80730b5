// Writes the real length into a recording. Its header is written before the first picture, so it
// says nothing of the length until this has run.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace native {

// One duration in the header: where it stands, 4 or 8 bytes wide, in units of 1 / timescale
// seconds.
struct Mp4DurationField {
  std::size_t offset = 0;
  int width = 4;
  std::uint32_t timescale = 0;

  bool operator==(const Mp4DurationField&) const = default;
};

struct Mp4DurationPatch {
  std::vector<Mp4DurationField> fields;  // In the order of the file.

  bool operator==(const Mp4DurationPatch&) const = default;
};

struct Mp4Write {
  std::size_t offset = 0;
  std::vector<std::uint8_t> bytes;

  bool operator==(const Mp4Write&) const = default;
};

// Looks through the first bytes of a file (64 KiB are enough); nothing without a usable header.
std::optional<Mp4DurationPatch> prepareMp4Header(std::span<const std::uint8_t> bytes);

std::vector<Mp4Write> finalizeMp4Durations(const Mp4DurationPatch& patch, double seconds);

// Patches a file in place. Never fails: what goes wrong is logged, and the file plays all the same.
void stampMp4Duration(const std::string& path, double seconds,
                      const std::function<void(const std::string&)>& log);

}  // namespace native

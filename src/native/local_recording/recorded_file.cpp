#include "native/local_recording/recorded_file.h"

#include "native/local_recording/mp4_boxes.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>

namespace native {
namespace {

using namespace mp4;

using Timescales = std::map<std::uint32_t, std::uint32_t>;  // By track.

std::optional<Box> childOf(Bytes bytes, const Box& box, const char* name) {
  for (const Box& child : children(bytes, box))
    if (child.is(name)) return child;
  return std::nullopt;
}

// A number of a box behind its version and flags; 0 when the box ends before it.
std::uint32_t numberIn(Bytes bytes, const Box& box, std::size_t offset) {
  const std::size_t at = box.start + box.headerSize + 4 + offset;
  return at + 4 <= box.end() ? numberAt(bytes, at) : 0;
}

std::uint32_t flagsOf(Bytes bytes, const Box& box) {
  return box.size < box.headerSize + 4 ? 0 : numberAt(bytes, box.start + box.headerSize);
}

bool hasLongTimes(Bytes bytes, const Box& box) { return flagsOf(bytes, box) >> 24 == 1; }

Timescales timescalesOf(Bytes bytes, const Box& movie) {
  Timescales scales;
  for (const Box& track : children(bytes, movie)) {
    if (!track.is("trak")) continue;
    const auto header = childOf(bytes, track, "tkhd");
    const auto media = childOf(bytes, track, "mdia");
    const auto times = media ? childOf(bytes, *media, "mdhd") : std::nullopt;
    if (!header || !times) continue;
    const auto number = numberIn(bytes, *header, hasLongTimes(bytes, *header) ? 16 : 8);
    scales[number] = numberIn(bytes, *times, hasLongTimes(bytes, *times) ? 16 : 8);
  }
  return scales;
}

std::uint64_t lengthOfRun(Bytes bytes, const Box& run, std::uint32_t usualDuration) {
  // Which members stand before and in the samples' rows.
  constexpr std::uint32_t offset = 0x1, firstFlags = 0x4, duration = 0x100, size = 0x200,
                          flags = 0x400, shift = 0x800;
  const std::uint32_t present = flagsOf(bytes, run);
  const std::uint32_t count = numberIn(bytes, run, 0);
  if (!(present & duration)) return std::uint64_t{count} * usualDuration;
  std::size_t at = 4;
  for (const auto member : {offset, firstFlags}) at += present & member ? 4 : 0;
  std::size_t row = 4;
  for (const auto member : {size, flags, shift}) row += present & member ? 4 : 0;
  std::uint64_t length = 0;
  for (std::uint32_t i = 0; i < count && at < run.size; ++i, at += row)
    length += numberIn(bytes, run, at);
  return length;
}

std::uint32_t usualDurationOf(Bytes bytes, const Box& header) {
  constexpr std::uint32_t baseOffset = 0x1, description = 0x2, duration = 0x8;
  const std::uint32_t present = flagsOf(bytes, header);
  if (!(present & duration)) return 0;
  return numberIn(bytes, header,
                  4 + (present & baseOffset ? 8 : 0) + (present & description ? 4 : 0));
}

double endOf(Bytes bytes, const Box& fragment, const Timescales& scales) {
  double seconds = 0;
  for (const Box& track : children(bytes, fragment)) {
    if (!track.is("traf")) continue;
    const auto header = childOf(bytes, track, "tfhd");
    const auto start = childOf(bytes, track, "tfdt");
    const auto scale = header ? scales.find(numberIn(bytes, *header, 0)) : scales.end();
    if (!start || scale == scales.end() || scale->second == 0) continue;
    std::uint64_t time = numberIn(bytes, *start, 0);
    if (hasLongTimes(bytes, *start)) time = time << 32 | numberIn(bytes, *start, 4);
    for (const Box& run : children(bytes, track))
      if (run.is("trun")) time += lengthOfRun(bytes, run, usualDurationOf(bytes, *header));
    seconds = std::max(seconds, static_cast<double>(time) / scale->second);
  }
  return seconds;
}

}  // namespace

// Skips the pictures and the sound, which are most of it.
RecordedFile readRecordedFile(const std::string& path) {
  constexpr std::size_t longestHeader = 16;
  constexpr std::size_t longestIndex = 16 << 20;  // Of a recording that is not broken: far less.
  std::error_code failed;
  const std::size_t size = std::filesystem::file_size(path, failed);
  if (failed) return {};
  std::ifstream file(path, std::ios::binary);
  std::vector<std::uint8_t> bytes;
  std::size_t at = 0;
  const auto read = [&](std::size_t count) {
    bytes.resize(count);
    file.seekg(static_cast<std::streamoff>(at));
    file.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(count));
    return file.good();
  };

  RecordedFile found;
  Timescales scales;
  double end = 0;
  while (at < size) {
    // Not even what came before: the recorder would cut off all that lies behind it.
    if (!read(std::min(longestHeader, size - at))) return {};
    const auto box = readBox(bytes, 0, size - at);
    if (!box) break;
    const bool isIndex = box->is("moov") || box->is("moof");
    if (isIndex && box->size > longestIndex) break;
    if (isIndex && !read(box->size)) return {};
    if (box->is("moov")) scales = timescalesOf(bytes, *box);
    if (box->is("moof")) end = endOf(bytes, *box, scales);
    at += box->size;
    if (box->is("mdat") && end > found.seconds) {
      found.seconds = end;
      found.wholeSize = at;
    }
    found.complete = box->is("mfra") && at == size;
  }
  return found;
}

bool isDiskFull(const std::filesystem::path& folder) {
  constexpr std::uintmax_t leastSpace = 64 * 1024;
  std::error_code unknown;
  const auto space = std::filesystem::space(folder, unknown);
  return !unknown && space.available < leastSpace;
}

}  // namespace native

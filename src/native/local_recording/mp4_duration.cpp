#include "native/local_recording/mp4_duration.h"

#include "native/local_recording/mp4_boxes.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <fstream>
#include <stdexcept>

namespace native {
namespace {

using namespace mp4;

// Where the two versions of a header box keep their numbers; a track header has no timescale.
struct Layout {
  std::size_t timescaleAt;
  std::size_t durationAt;
  int width;
  std::size_t smallest;
};
constexpr Layout headerLayouts[] = {{20, 24, 4, 28}, {28, 32, 8, 40}};
constexpr Layout trackLayouts[] = {{0, 28, 4, 32}, {0, 36, 8, 44}};

std::optional<Mp4DurationField> durationField(Bytes bytes, const Box& box,
                                              const Layout (&layouts)[2]) {
  if (box.size < 9) return std::nullopt;
  const Layout& layout = layouts[bytes[box.start + 8] == 0 ? 0 : 1];
  if (box.size < layout.smallest) return std::nullopt;
  return Mp4DurationField{box.start + layout.durationAt, layout.width,
                          layout.timescaleAt ? numberAt(bytes, box.start + layout.timescaleAt) : 0};
}

// False when a header of the track is too small to be one.
bool addTrack(Bytes bytes, const Box& track, Mp4DurationPatch& patch) {
  for (const Box& box : children(bytes, track)) {
    if (box.is("tkhd")) {
      if (const auto field = durationField(bytes, box, trackLayouts))
        patch.fields.push_back(*field);
    } else if (box.is("mdia")) {
      for (const Box& inner : children(bytes, box)) {
        if (!inner.is("mdhd")) continue;
        const auto field = durationField(bytes, inner, headerLayouts);
        if (!field) return false;
        patch.fields.push_back(*field);
      }
    }
  }
  return true;
}

}  // namespace

std::optional<Mp4DurationPatch> prepareMp4Header(std::span<const std::uint8_t> bytes) {
  std::optional<Box> movie;
  for (const Box& box : boxesIn(bytes, 0, bytes.size()))
    if (box.is("moov") && !movie) movie = box;
  if (!movie || movie->headerSize != 8) return std::nullopt;

  Mp4DurationPatch patch;
  std::optional<std::uint32_t> movieTimescale;
  for (const Box& box : children(bytes, *movie)) {
    if (box.is("mvhd")) {
      const auto field = durationField(bytes, box, headerLayouts);
      if (!field) return std::nullopt;
      patch.fields.push_back(*field);
      movieTimescale = field->timescale;
    } else if (box.is("trak") && !addTrack(bytes, box, patch)) {
      return std::nullopt;
    }
  }
  if (!movieTimescale) return std::nullopt;
  for (Mp4DurationField& field : patch.fields)
    if (field.timescale == 0) field.timescale = *movieTimescale;
  return patch;
}

std::vector<Mp4Write> finalizeMp4Durations(const Mp4DurationPatch& patch, double seconds) {
  std::vector<Mp4Write> writes;
  for (const Mp4DurationField& field : patch.fields) {
    const double highest = field.width == 4 ? 4294967295.0 : 9.0e15;
    const double units = std::round(field.timescale * seconds);
    const auto value = static_cast<std::uint64_t>(std::min(std::max(units, 0.0), highest));
    Mp4Write write{field.offset, {}};
    for (int shift = (field.width - 1) * 8; shift >= 0; shift -= 8)
      write.bytes.push_back(static_cast<std::uint8_t>(value >> shift));
    writes.push_back(std::move(write));
  }
  return writes;
}

void stampMp4Duration(const std::string& path, double seconds,
                      const std::function<void(const std::string&)>& log) {
  constexpr std::size_t headerSize = 65536;
  try {
    std::fstream file;
    file.exceptions(std::ios::badbit);
    file.open(path, std::ios::in | std::ios::out | std::ios::binary);
    if (!file) throw std::runtime_error("cannot open " + path);
    std::vector<std::uint8_t> bytes(headerSize);
    file.read(reinterpret_cast<char*>(bytes.data()), headerSize);
    bytes.resize(static_cast<std::size_t>(file.gcount()));
    file.clear();

    const auto patch = prepareMp4Header(bytes);
    if (!patch) {
      log("no moov in the first 64 KB; duration left as-is");
      return;
    }
    for (const Mp4Write& write : finalizeMp4Durations(*patch, seconds)) {
      file.seekp(static_cast<std::streamoff>(write.offset));
      file.write(reinterpret_cast<const char*>(write.bytes.data()),
                 static_cast<std::streamsize>(write.bytes.size()));
    }
    file.flush();
    if (!file) throw std::runtime_error("cannot write " + path);
    char text[32];
    char* const end = std::to_chars(text, std::end(text), seconds, std::chars_format::fixed, 2).ptr;
    log("stamped " + std::string(text, end) + "s into " + path);
  } catch (const std::exception& error) {
    log(std::string("duration stamp failed: ") + error.what());
  }
}

}  // namespace native

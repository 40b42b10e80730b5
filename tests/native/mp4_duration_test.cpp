/*
 * Builds small MP4 files in memory from nested boxes and checks how a duration gets into their
 * headers. prepareMp4Header looks for the duration fields and gives nothing for a file it cannot
 * follow; finalizeMp4Durations turns that patch and a length in seconds into the bytes for each
 * field. stampMp4Duration is run on a real file on disk and tells its outcome through a log
 * callback.
 */
#include "native/local_recording/mp4_duration.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

namespace native {
namespace {

using Bytes = std::vector<std::uint8_t>;

Bytes operator+(Bytes left, const Bytes& right) {
  left.insert(left.end(), right.begin(), right.end());
  return left;
}

Bytes number(std::uint32_t value) {
  return {static_cast<std::uint8_t>(value >> 24), static_cast<std::uint8_t>(value >> 16),
          static_cast<std::uint8_t>(value >> 8), static_cast<std::uint8_t>(value)};
}

// The size counts its own 4 bytes and the 4 of the type too, so an empty box says 8.
Bytes box(const char* type, const Bytes& content) {
  return number(static_cast<std::uint32_t>(content.size() + 8)) + Bytes(type, type + 4) + content;
}

// A header box with its version and timescale, long enough for its duration.
Bytes header(const char* type, int version, std::uint32_t timescale, std::size_t size = 100) {
  Bytes content(size, 0);
  content[0] = static_cast<std::uint8_t>(version);
  const Bytes scale = number(timescale);
  // The timescale follows the version word and two times: 4 + 4 + 4 = 12 with 4-byte times, 4 + 8
  // + 8 = 20 with 8-byte ones. Content under 24 bytes could not hold the later place, so it stays
  // all zero.
  if (size >= 24) std::ranges::copy(scale, content.begin() + (version == 0 ? 12 : 20));
  return box(type, content);
}

Bytes track(int version, std::uint32_t timescale) {
  return box("trak", header("tkhd", version, 0) + box("mdia", header("mdhd", version, timescale)));
}

TEST(Mp4Duration, FillsEveryHeaderOfAMovie) {
  const Bytes file = box("ftyp", Bytes(12)) +
                     box("moov", header("mvhd", 0, 1000) + track(0, 90000) + track(1, 48000)) +
                     box("mdat", Bytes(50));
  const auto patch = prepareMp4Header(file);
  ASSERT_TRUE(patch);
  // Starts of the mvhd box and of each track's tkhd box; 108 is a header box of 100 + 8 bytes,
  // each other 8 an enclosing box's own header.
  const std::size_t movie = 20 + 8, first = movie + 108 + 8, second = first + 108 + 8 + 108 + 8;
  EXPECT_THAT(patch->fields,
              testing::ElementsAre(Mp4DurationField{movie + 24, 4, 1000},
                                   Mp4DurationField{first + 28, 4, 1000},
                                   Mp4DurationField{first + 108 + 8 + 24, 4, 90000},
                                   Mp4DurationField{second + 36, 8, 1000},
                                   Mp4DurationField{second + 108 + 8 + 32, 8, 48000}));
  // At 90000 ticks a second this length is 9,000,000,000, more than 32 bits hold, so the field
  // gets its maximum. The 8-byte field takes 4,800,000,000, which is 1 * 2^32 + 505,032,704.
  const auto writes = finalizeMp4Durations(*patch, 100000);
  EXPECT_EQ(writes[0].bytes, number(100'000'000));
  EXPECT_EQ(writes[2].bytes, number(0xffffffff)) << "too long for its field";
  EXPECT_EQ(writes[4].bytes, number(1) + number(505'032'704));
  EXPECT_EQ(finalizeMp4Durations(*patch, 12.3456)[0].bytes, number(12346));
  EXPECT_EQ(finalizeMp4Durations(*patch, -1)[0].bytes, number(0));
}

TEST(Mp4Duration, LeavesWhatItDoesNotUnderstand) {
  const Bytes movie = header("mvhd", 0, 1000);
  const Bytes whole = box("moov", movie + track(0, 1));
  struct Case {
    const char* name;
    Bytes file;
  };
  // A size of 0 stretches a box to the end of the file, which hides the movie behind it. The small
  // headers end inside the duration: 19 bytes where version 0 needs 20, 30 where version 1 needs
  // 32.
  for (const auto& [name, file] :
       {Case{"empty", {}}, Case{"no movie", box("ftyp", Bytes(12))},
        Case{"no movie header", box("moov", track(0, 1))},
        Case{"cut short", Bytes(whole.begin(), whole.end() - 1)},
        Case{"behind an endless box", number(0) + Bytes{'f', 'r', 'e', 'e'} + whole},
        Case{"small movie header", box("moov", header("mvhd", 0, 0, 19))},
        Case{"small media header",
             box("moov", movie + box("trak", box("mdia", header("mdhd", 1, 0, 30))))},
        Case{"empty header boxes", box("moov", box("mvhd", {}))}})
    EXPECT_FALSE(prepareMp4Header(file)) << name;
}

TEST(Mp4Duration, StampsAFileInPlaceAndNeverFails) {
  const std::string path = testing::TempDir() + "stamp.mp4";
  const Bytes file = box("moov", header("mvhd", 0, 600)) + box("mdat", Bytes(200'000, 7));
  std::ofstream(path, std::ios::binary)
      .write(reinterpret_cast<const char*>(file.data()), static_cast<std::streamsize>(file.size()));
  std::string line;
  const auto log = [&](const std::string& text) { line = text; };
  stampMp4Duration(path, 2.5, log);
  EXPECT_EQ(line, "stamped 2.50s into " + path);
  Bytes expected = file;
  // 2.5 s * 600 = 1500 is the only change expected; the file keeps its length and its media bytes.
  std::ranges::copy(number(1500), expected.begin() + 8 + 24);
  std::ifstream written(path, std::ios::binary);
  EXPECT_TRUE(Bytes(std::istreambuf_iterator<char>(written), {}) == expected);

  std::filesystem::remove(path);
  stampMp4Duration(path, 2.5, log);
  EXPECT_THAT(line, testing::StartsWith("duration stamp failed: "));
  EXPECT_FALSE(std::filesystem::exists(path));
}

}  // namespace
}  // namespace native

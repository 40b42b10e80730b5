/*
 * Hops from one top-level box of an MP4 file to the next by their length fields, without reading
 * the contents, and accepts the file only when the last box ends exactly at the file's size and is
 * the index.
 */
#include "native/local_recording/complete_file.h"

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <string_view>

namespace native {

bool isCompleteRecording(const std::string& path) {
  constexpr std::string_view lastBox = "mfra";  // The index, written after everything else.
  std::error_code failed;
  const std::uint64_t size = std::filesystem::file_size(path, failed);
  std::ifstream file(path, std::ios::binary);
  if (failed || !file) return false;

  std::uint64_t start = 0;
  std::string type;
  while (start < size) {
    unsigned char header[16] = {};
    file.seekg(static_cast<std::streamoff>(start));
    if (!file.read(reinterpret_cast<char*>(header), 8)) return false;
    const auto number = [&](int from, int count) {
      std::uint64_t value = 0;
      for (int i = from; i < from + count; ++i) value = value << 8 | header[i];
      return value;
    };
    type.assign(reinterpret_cast<const char*>(header) + 4, 4);
    std::uint64_t length = number(0, 4);
    if (length == 1) {  // The real length follows in 64 bits.
      if (!file.read(reinterpret_cast<char*>(header) + 8, 8)) return false;
      length = number(8, 8);
    }
    // Less than 8 cannot cover the header, and 0 would keep the loop in place; more than is left
    // means a cut file, such as 1000 with 600 to go.
    if (length < 8 || length > size - start) return false;
    start += length;
  }
  return type == lastBox;
}

}  // namespace native

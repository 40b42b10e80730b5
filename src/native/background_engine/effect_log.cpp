/*
 * Writes one tagged line to standard error with a single fwrite, cutting the message to 1023 bytes
 * before the newline is added.
 */
#include "native/background_engine/effect_log.h"

#include <cstdio>

namespace native {

void logEffect(const char* level, const std::string& message) {
  constexpr std::size_t longestMessage = 1023;
  const std::string line =
      std::string("[bg-effect][") + level + "] " + message.substr(0, longestMessage) + "\n";
  std::fwrite(line.data(), 1, line.size(), stderr);
}

}  // namespace native

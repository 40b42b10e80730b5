// The program's log: one line an event on standard error, the failing value appended by the caller.
// Tokens are taken out of every line.
#pragma once

#include <functional>

#include <QString>

namespace kit {

enum class LogLevel { debug, info, warning, error };

void log(LogLevel level, const QString& text);

inline void logDebug(const QString& text) { log(LogLevel::debug, text); }
inline void logInfo(const QString& text) { log(LogLevel::info, text); }
inline void logWarning(const QString& text) { log(LogLevel::warning, text); }
inline void logError(const QString& text) { log(LogLevel::error, text); }

// The text of the exception being handled; call it inside a catch block.
QString currentErrorText();

// Warnings and errors are written, or from the level on that the environment variable PALVORA_LOG
// names (debug, info, warning, error).
bool logs(LogLevel level);

// Receives every line in place of standard error, whatever the level, until it is destroyed.
class LogCapture {
 public:
  using Sink = std::function<void(LogLevel, const QString&)>;
  explicit LogCapture(Sink sink);
  ~LogCapture();
  LogCapture(const LogCapture&) = delete;
  LogCapture& operator=(const LogCapture&) = delete;

 private:
  Sink previous_;
};

}  // namespace kit

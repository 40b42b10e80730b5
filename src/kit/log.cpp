/*
 * Hands each line to the installed sink or else writes it to standard error, redacted either way.
 * One mutex guards the sink and stays locked during delivery, so a sink must not call log()
 * itself.
 */
#include "kit/log.h"

#include <cstdio>
#include <mutex>

#include "kit/redact.h"

namespace kit {
namespace {

// In the order of LogLevel, since index and level are cast into each other.
constexpr const char* names[] = {"debug", "info", "warning", "error"};

LogLevel levelFromEnvironment() {
  const auto wanted = qgetenv("PALVORA_LOG");
  for (int i = 0; i < 4; ++i)
    if (wanted == names[i]) return static_cast<LogLevel>(i);
  // An unset variable or an unknown name ends here.
  return LogLevel::warning;
}

// Media threads log too.
std::mutex sinkMutex;
LogCapture::Sink sink;

}  // namespace

void log(LogLevel level, const QString& text) {
  const std::scoped_lock lock(sinkMutex);
  if (sink) return sink(level, redactTokens(text));
  if (!logs(level)) return;
  std::fprintf(stderr, "%s: %s\n", names[static_cast<int>(level)],
               qUtf8Printable(redactTokens(text)));
}

QString currentErrorText() {
  try {
    // Outside a catch block this would end the program.
    throw;
  } catch (const std::exception& error) {
    return QString::fromUtf8(error.what());
  } catch (...) {
    return QStringLiteral("unknown error");
  }
}

bool logs(LogLevel level) {
  // Read once, at the first call; later changes to the environment have no effect.
  static const LogLevel lowest = levelFromEnvironment();
  return level >= lowest;
}

LogCapture::LogCapture(Sink newSink) {
  const std::scoped_lock lock(sinkMutex);
  // Captures nest by restoring the sink before them, so they must end in reverse order.
  previous_ = std::exchange(sink, std::move(newSink));
}

LogCapture::~LogCapture() {
  const std::scoped_lock lock(sinkMutex);
  sink = std::move(previous_);
}

}  // namespace kit

// What all test programs share.
#pragma once

#include <chrono>
#include <functional>
#include <stdexcept>

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <QStringList>

#include "kit/log.h"
#include "kit/task.h"

// Whether the address sanitizer runs along, which costs time and keeps memory. Each compiler says so
// in its own way.
#if defined(__SANITIZE_ADDRESS__)
#define PALVORA_SANITIZED 1
#elif defined(__has_feature)
#define PALVORA_SANITIZED __has_feature(address_sanitizer)
#else
#define PALVORA_SANITIZED 0
#endif

namespace testing_kit {

// Runs the event loop until the condition holds; false after the limit.
bool waitUntil(const std::function<bool()>& condition,
               std::chrono::milliseconds limit = std::chrono::seconds(10));

// Delivers everything that is posted now.
void deliverEvents();

// Runs the event loop until the task has ended and gives its value or its exception.
template <typename T>
T await(kit::Task<T> task, std::chrono::milliseconds limit = std::chrono::seconds(10)) {
  if (!waitUntil([&] { return task.done(); }, limit))
    throw std::runtime_error("the task did not end");
  return task.operator co_await().await_resume();
}

// Collects the log lines written while it lives.
class LogLines {
 public:
  QStringList lines;
  bool contain(const QString& text) const;

 private:
  kit::LogCapture capture_{[this](kit::LogLevel, const QString& line) { lines += line; }};
};

}  // namespace testing_kit

// GoogleTest prints texts readably.
inline void PrintTo(const QString& text, std::ostream* out) {
  *out << '"' << text.toStdString() << '"';
}

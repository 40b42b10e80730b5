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

namespace testing_kit {

// More than a very busy machine needs: only what never happens takes so long.
constexpr std::chrono::milliseconds patience = std::chrono::minutes(1);

// Runs the event loop until the condition holds; false after the limit.
bool waitUntil(const std::function<bool()>& condition, std::chrono::milliseconds limit = patience);

// Runs it until the dialogs, menus and pages that are on their way in or out have arrived.
void rest();

// Delivers everything that is posted now.
void deliverEvents();

// Runs the event loop until the task has ended and gives its value or its exception.
template <typename T>
T await(kit::Task<T> task, std::chrono::milliseconds limit = patience) {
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

// Lets a double click act once.
#pragma once

#include <optional>

#include <QString>

#include "kit/clock.h"

namespace core {

class RepeatTapGuard {
 public:
  explicit RepeatTapGuard(std::shared_ptr<kit::Clock> clock) : clock_(std::move(clock)) {}

  // False for the action that was allowed last, within 1.5 s of it.
  bool allow(const QString& action) {
    const auto now = clock_->monotonic();
    if (action == last_ && now - lastAt_ < std::chrono::milliseconds(1500)) return false;
    last_ = action;
    lastAt_ = now;
    return true;
  }

 private:
  std::shared_ptr<kit::Clock> clock_;
  std::optional<QString> last_;
  kit::Duration lastAt_{0};
};

}  // namespace core

// Messages that say how something stands, of which only the last one counts: a few are passed on at
// once, and of a flood the newest of each sender every second.
//
//   Latest<Hand> hands_{clock, {.burst = 5, .perSecond = 1}, {.burst = 50, .perSecond = 20},
//                       [this](const Hand& hand) { show(hand); }};
//   hands_.take(sender, hand);
#pragma once

#include <functional>
#include <map>
#include <memory>

#include "kit/rate_limit.h"

namespace kit {

template <typename Message>
class Latest {
 public:
  Latest(std::shared_ptr<Clock> clock, Rate ofOne, Rate ofAll,
         std::function<void(const Message&)> pass)
      : clock_(std::move(clock)), allowed_(ofOne, ofAll), pass_(std::move(pass)) {}

  void take(const QString& sender, const Message& message) {
    const auto held = held_.find(sender);
    if (held != held_.end()) {
      held->second = message;
    } else if (allowed_.take(sender, clock_->monotonic())) {
      pass_(message);
    } else if (held_.size() < most) {
      if (held_.empty()) timer_ = clock_->after(std::chrono::seconds(1), [this] { passHeld(); });
      held_.emplace(sender, message);
    }
  }

 private:
  static constexpr std::size_t most = 1000;

  void passHeld() {
    for (const auto& [sender, message] : std::exchange(held_, {})) pass_(message);
  }

  std::shared_ptr<Clock> clock_;
  SenderLimit allowed_;
  std::function<void(const Message&)> pass_;
  std::map<QString, Message> held_;
  Timer timer_;
};

}  // namespace kit

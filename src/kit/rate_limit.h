// How often something may happen: a few times at once, and then so many times a second. What others
// can send goes through such a limit before it costs anything.
//
//   SenderLimit allowed_{{.burst = 5, .perSecond = 1}, {.burst = 30, .perSecond = 8}};
//   if (!allowed_.take(sender, clock->monotonic())) return;
#pragma once

#include <algorithm>
#include <map>

#include <QString>

#include "kit/clock.h"

namespace kit {

struct Rate {
  double burst;
  double perSecond;
};

class RateLimit {
 public:
  explicit RateLimit(Rate rate) : rate_(rate), left_(rate.burst) {}

  bool allows(Duration now) const { return left(now) >= 1; }
  bool take(Duration now) {
    if (!allows(now)) return false;
    left_ = left(now) - 1;
    at_ = now;
    return true;
  }
  // Nothing has happened for so long that it makes no difference any more.
  bool isRested(Duration now) const { return left(now) >= rate_.burst; }

 private:
  double left(Duration now) const {
    const double seconds = std::chrono::duration<double>(now - at_).count();
    return std::min(rate_.burst, left_ + seconds * rate_.perSecond);
  }

  Rate rate_;
  double left_;
  Duration at_{};
};

// One limit for each sender and one for all together: who sends too much takes nothing away from
// the others.
class SenderLimit {
 public:
  SenderLimit(Rate ofOne, Rate ofAll) : ofOne_(ofOne), all_(ofAll) {}

  bool take(const QString& sender, Duration now) {
    if (senders_.size() > most)
      std::erase_if(senders_, [now](const auto& entry) { return entry.second.isRested(now); });
    auto& one = senders_.try_emplace(sender, ofOne_).first->second;
    return one.allows(now) && all_.take(now) && one.take(now);
  }

 private:
  static constexpr std::size_t most = 1000;

  Rate ofOne_;
  RateLimit all_;
  std::map<QString, RateLimit> senders_;
};

}  // namespace kit

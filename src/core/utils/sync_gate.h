// Keeps a refresh from running twice at once, or again right after it has run.
#pragma once

#include "kit/tasks.h"

namespace core {

class SyncGate {
 public:
  explicit SyncGate(std::shared_ptr<kit::Clock> clock) : clock_(std::move(clock)) {}

  // Fetches when the last run is 30 s ago, or when forced. Who comes while it runs shares it, also
  // its failure.
  template <typename Fetch>
  kit::Task<> run(Fetch fetch, bool force = false) {
    if (!running_.running() && !force && !isStale()) co_return;
    const auto start = [&] { return fetchOnce(fetch, clock_, lastSync_); };
    co_await running_.run(start);
  }

  bool isStale() const {
    return !*lastSync_ || clock_->steadyNow() - **lastSync_ >= std::chrono::seconds(30);
  }

 private:
  using LastSync = std::shared_ptr<std::optional<kit::Instant>>;

  template <typename Fetch>
  static kit::Task<> fetchOnce(Fetch fetch, std::shared_ptr<kit::Clock> clock, LastSync lastSync) {
    std::exception_ptr error;
    try {
      co_await fetch();
    } catch (...) {
      error = std::current_exception();
    }
    *lastSync = clock->steadyNow();
    if (error) std::rethrow_exception(error);
  }

  std::shared_ptr<kit::Clock> clock_;
  LastSync lastSync_ = std::make_shared<std::optional<kit::Instant>>();
  kit::SingleFlight<void> running_;
};

}  // namespace core

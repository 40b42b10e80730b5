// Work that would hold up the window.
#pragma once

#include <QThreadPool>

#include "kit/tasks.h"

namespace kit {

// Does a longer piece of work on another thread. What it throws is thrown here.
template <typename Work>
Task<std::invoke_result_t<Work&>> inWorker(Work work) {
  struct Outcome {
    std::optional<std::invoke_result_t<Work&>> value;
    std::exception_ptr error;
  };
  const auto outcome = std::make_shared<Outcome>();
  const Completer<> ended;
  QThreadPool::globalInstance()->start([work = std::move(work), outcome, ended]() mutable {
    try {
      outcome->value.emplace(work());
    } catch (...) {
      outcome->error = std::current_exception();
    }
    postNextTurn([ended] { ended.complete(); });
  });
  co_await ended;
  if (outcome->error) std::rethrow_exception(outcome->error);
  co_return *std::move(outcome->value);
}

}  // namespace kit

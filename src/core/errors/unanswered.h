// The answer to a request can get lost after the service has acted on it. Only a refusal says that
// nothing came of the request: after any other failure, whoever sends it again, or something else
// in its place, asks first what holds.
//
//   if (sent_.last() == request && co_await isDone(request)) co_return;
//   co_await sent_.track(request, repository->send(request));
#pragma once

#include <exception>
#include <memory>
#include <optional>

#include "kit/task.h"

namespace core {

// Whether the service has said no, whatever words were found for that.
bool isRefusal(const std::exception_ptr& error);

// What was sent last, unless it was refused. Copies share it.
template <typename Request>
class LastSent {
 public:
  std::optional<Request> last() const { return *last_; }
  // It is done with.
  void forget() const { last_->reset(); }

  template <typename T>
  kit::Task<T> track(Request request, kit::Task<T> call) const {
    const auto last = last_;
    *last = std::move(request);
    try {
      co_return co_await call;
    } catch (...) {
      if (isRefusal(std::current_exception())) last->reset();
      throw;
    }
  }

 private:
  std::shared_ptr<std::optional<Request>> last_ = std::make_shared<std::optional<Request>>();
};

}  // namespace core

// The answer to a call that is too long for memory: its body comes here piece by piece. Answers
// that tell of a failure come whole, as everywhere.
#pragma once

#include <functional>
#include <utility>

#include <QByteArray>

namespace core {

class Transfer {
 public:
  virtual ~Transfer() = default;

  // `whole` is the body's size, -1 when nobody knows it. What this throws ends the call.
  virtual void take(const QByteArray& piece, qint64 whole) = 0;

  // Ends the call at once, and for good, with HttpFailure::cancelled.
  void cancel() {
    cancelled_ = true;
    if (const auto stop = std::exchange(stop_, nullptr)) stop();
  }
  bool isCancelled() const { return cancelled_; }

 private:
  friend class NetworkSender;
  std::function<void()> stop_;
  bool cancelled_ = false;
};

}  // namespace core

// A call that takes long: whoever waits for it sees how far it is, and can end it.
#pragma once

#include <functional>
#include <utility>

#include <QByteArray>

namespace core {

class Transfer {
 public:
  virtual ~Transfer() = default;

  // An answer too long for memory comes here piece by piece; one that tells of a failure comes
  // whole, as everywhere. `whole` is its size, -1 when nobody knows it. What this throws ends the
  // call.
  virtual void take(const QByteArray& /*piece*/, qint64 /*whole*/) {}
  // So much of what the call sends is on its way.
  virtual void sent(qint64 /*bytes*/, qint64 /*whole*/) {}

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

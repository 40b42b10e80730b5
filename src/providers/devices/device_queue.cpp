#include "providers/devices/device_queue.h"

#include "kit/log.h"

using namespace std::chrono_literals;

namespace providers {

kit::Task<> DeviceQueue::run(Operation operation) {
  return queue_.run([self = shared_from_this(), operation = std::move(operation)] {
    return self->perform(operation);
  });
}

kit::Task<> DeviceQueue::perform(Operation operation) {
  setBusy(true);
  try {
    auto running = operation();
    co_await kit::withTimeout(*clock_, 10s, std::move(running));
  } catch (const kit::TimedOut&) {
    kit::logWarning(name_ + QStringLiteral(" op timed out after 10s — releasing the op chain"));
    listener_.timedOut();
    setBusy(false);
    throw;
  } catch (...) {
    setBusy(false);
    throw;
  }
  setBusy(false);
}

void DeviceQueue::setBusy(bool busy) {
  busy_ = busy;
  listener_.busy(busy);
}

}  // namespace providers

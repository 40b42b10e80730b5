// The operations on one kind of device: one after another, none waited for longer than ten seconds.
#pragma once

#include "kit/tasks.h"

namespace providers {

class DeviceQueue : public std::enable_shared_from_this<DeviceQueue> {
 public:
  using Operation = std::function<kit::Task<>()>;
  struct Listener {
    std::function<void(bool busy)> busy;
    std::function<void()> timedOut;
  };

  DeviceQueue(QString name, std::shared_ptr<kit::Clock> clock, Listener listener)
      : name_(std::move(name)), clock_(std::move(clock)), listener_(std::move(listener)) {}

  // Fails as the operation does, or with TimedOut. Later operations run in any case.
  kit::Task<> run(Operation operation);
  bool isBusy() const { return busy_; }

 private:
  kit::Task<> perform(Operation operation);
  void setBusy(bool busy);

  QString name_;
  std::shared_ptr<kit::Clock> clock_;
  Listener listener_;
  kit::SerialQueue queue_;
  bool busy_ = false;
};

}  // namespace providers

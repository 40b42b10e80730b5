// Keeps the program's own windows out of what it shares, where the desktop can do that.
#pragma once

#include <functional>
#include <memory>

#include "kit/log.h"
#include "kit/state/container.h"

namespace services {

class CaptureExclusion {
 public:
  // Gives whether the desktop did it.
  using Apply = std::function<bool(bool excluded)>;
  explicit CaptureExclusion(Apply apply) : apply_(std::move(apply)) {}

  bool set(bool excluded) {
    const bool applied = apply_(excluded);
    inForce_ = excluded && applied;
    kit::logDebug(
        QStringLiteral("[CaptureExclusion] excluded=%1 applied=%2").arg(excluded).arg(applied));
    return applied;
  }
  bool isInForce() const { return inForce_; }

 private:
  Apply apply_;
  bool inForce_ = false;
};

// Neither X11 nor Wayland lets a window ask for this.
extern const kit::Provider<std::shared_ptr<CaptureExclusion>> captureExclusionProvider;

}  // namespace services

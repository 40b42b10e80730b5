// Somebody who uses a page without a pause, however slowly this machine works: what has just come
// there takes no press until he pauses.
#pragma once

#include "testing/testing.h"
#include "ui/widgets/unasked.h"

namespace testing_kit {

class Typist {
 public:
  // What is there already has been there for a while.
  Typist() {
    clock_->advance(kit::SystemClock().monotonic() + std::chrono::seconds(1));
    ui::Unasked::clock() = clock_;
  }
  ~Typist() { ui::Unasked::clock() = usual_; }
  void pause() const {
    rest();
    clock_->advance(std::chrono::seconds(1));
  }

 private:
  const std::shared_ptr<kit::Clock> usual_ = ui::Unasked::clock();
  const std::shared_ptr<kit::ManualClock> clock_ = std::make_shared<kit::ManualClock>();
};

}  // namespace testing_kit

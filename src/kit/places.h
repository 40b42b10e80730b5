// A limit on how many operations run side by side.
#pragma once

#include <deque>

#include "kit/tasks.h"

namespace kit {

// So many operations at a time; the others wait for their turn.
//
//   const auto place = co_await places.take();   // free again when it ends
class Places {
  struct State {
    int free;
    std::deque<Completer<>> waiting;
  };

 public:
  using Place = std::shared_ptr<const void>;

  explicit Places(int count) : state_(std::make_shared<State>(State{count, {}})) {}

  Task<Place> take() {
    const auto state = state_;
    if (state->free == 0) {
      const Completer<> turn;
      state->waiting.push_back(turn);
      co_await turn;
    } else {
      --state->free;
    }
    co_return Place(nullptr, [state](const void*) {
      if (state->waiting.empty()) {
        ++state->free;
        return;
      }
      const auto next = state->waiting.front();
      state->waiting.pop_front();
      next.complete();
    });
  }

 private:
  std::shared_ptr<State> state_;
};

}  // namespace kit

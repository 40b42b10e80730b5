// What one part of the program asks of another, or tells it. A value that is set once more has not
// changed, and nobody hears of it; a wish counts each time.
//
//   const Cell<Wish<QString>> chatTapProvider{"chatTap"};
//   wish(container, chatTapProvider, meetingId);
//
// Whoever begins to listen later does not hear of it.
#pragma once

#include "kit/state/container.h"

namespace kit {

template <typename T>
struct Wish {
  T what{};
  int number = 0;  // how many there have been

  void renew(T next) {
    what = std::move(next);
    ++number;
  }
  friend bool operator==(const Wish&, const Wish&) = default;
};

template <typename T>
void wish(const state::Reader& values, const Cell<Wish<T>>& cell, std::type_identity_t<T> what) {
  auto next = values.read(cell);
  next.renew(std::move(what));
  values.set(cell, std::move(next));
}

}  // namespace kit

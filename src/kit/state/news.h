// Something that happened, told from one part of the program to another. A value that is set once
// more has not changed, and nobody hears of it; news counts each time.
//
//   const Cell<News<QString>> chatTapProvider{"chatTap"};
//   happened(container, chatTapProvider, meetingId);
//
// Whoever begins to listen later does not hear of it.
#pragma once

#include <variant>

#include "kit/state/container.h"

namespace kit {

template <typename T = std::monostate>
struct News {
  T what{};
  int number = 0;  // how often it has happened

  void renew(T next) {
    what = std::move(next);
    ++number;
  }
  friend bool operator==(const News&, const News&) = default;
};

template <typename T>
void happened(const state::Reader& values, const Cell<News<T>>& cell,
              std::type_identity_t<T> what = {}) {
  auto next = values.read(cell);
  next.renew(std::move(what));
  values.set(cell, std::move(next));
}

}  // namespace kit

// An error that was given better words keeps its cause inside.
#pragma once

#include <exception>

namespace core {

template <typename T>
const T* causeOf(const std::exception_ptr& error);

// The outermost one of that kind, for as long as the error lives; null without any.
template <typename T>
const T* causeOf(const std::exception& error) {
  if (const auto* found = dynamic_cast<const T*>(&error)) return found;
  const auto* outer = dynamic_cast<const std::nested_exception*>(&error);
  return outer && outer->nested_ptr() ? causeOf<T>(outer->nested_ptr()) : nullptr;
}

template <typename T>
const T* causeOf(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& known) {
    return causeOf<T>(known);
  } catch (...) {
    return nullptr;
  }
}

}  // namespace core

// A value on its way: loading, there, or failed. While it is loaded anew, and when that fails,
// the old data stay readable.
#pragma once

#include <exception>
#include <optional>
#include <utility>

#include <QString>

#include "kit/log.h"
#include "kit/state/provider.h"

namespace kit {

// Data, error and the loading flag are independent, so old data can stand beside an error or a
// running load. A change is made by building a new value from the previous one.
template <typename T>
class AsyncValue {
 public:
  AsyncValue() = default;  // loading, nothing yet

  static AsyncValue ofData(T data) {
    AsyncValue value;
    value.data_ = std::move(data);
    value.loading_ = false;
    return value;
  }
  static AsyncValue ofError(std::exception_ptr error, const AsyncValue& previous = {}) {
    // Starting from the previous value keeps its data: after 5 and then a failure, hasData() and
    // hasError() are both true.
    AsyncValue value = previous;
    value.error_ = std::move(error);
    value.loading_ = false;
    return value;
  }
  AsyncValue reloading() const {
    // The earlier error is copied too, so it stays visible until the new load ends.
    AsyncValue value = *this;
    value.loading_ = true;
    return value;
  }

  bool isLoading() const { return loading_; }
  bool hasError() const { return error_ != nullptr; }
  bool hasData() const { return data_.has_value(); }

  const std::optional<T>& data() const { return data_; }
  const std::exception_ptr& error() const { return error_; }
  QString errorText() const {
    if (!error_) return {};
    try {
      // currentErrorText() needs an exception being handled, so the stored one is thrown again.
      std::rethrow_exception(error_);
    } catch (...) {
      return currentErrorText();
    }
  }

  friend bool operator==(const AsyncValue& a, const AsyncValue& b) {
    // Errors are equal only as the same exception object; a second failure with the same text
    // counts as a change.
    if (a.loading_ != b.loading_ || a.error_ != b.error_ ||
        a.data_.has_value() != b.data_.has_value())
      return false;
    return !a.data_ || state::sameValue(*a.data_, *b.data_);
  }

 private:
  std::optional<T> data_;
  std::exception_ptr error_;
  bool loading_ = true;
};

}  // namespace kit

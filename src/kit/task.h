// Task<T>: an asynchronous operation as a coroutine.
//
// It starts at once, on the application's thread. Await it for its value or its exception. A task
// that nobody keeps goes on by itself; when it fails, the failure reaches the log.
// A lambda that is a coroutine must not capture: hand it parameters, they live in its frame.
#pragma once

#include <concepts>
#include <coroutine>
#include <exception>
#include <utility>
#include <variant>

namespace kit {

template <typename T = void>
class Task;

namespace detail {

void logLostFailure(const std::exception_ptr& error);

// What every task's frame remembers beside its result.
struct TaskPromiseBase {
  std::coroutine_handle<> waiting;
  bool abandoned = false;
  bool failureTaken = false;

  std::suspend_never initial_suspend() const noexcept { return {}; }

  struct Finish {
    bool await_ready() const noexcept { return false; }
    void await_resume() const noexcept {}
    template <typename Promise>
    std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> self) const noexcept {
      auto& promise = self.promise();
      if (promise.waiting) return promise.waiting;
      if (promise.abandoned) {
        promise.reportLostFailure();
        self.destroy();
      }
      return std::noop_coroutine();
    }
  };
  Finish final_suspend() const noexcept { return {}; }
};

template <typename T>
struct TaskPromise : TaskPromiseBase {
  std::variant<std::monostate, T, std::exception_ptr> result;

  Task<T> get_return_object();
  template <typename U = T>
  requires std::constructible_from<T, U&&>
  void return_value(U&& value) { result.template emplace<1>(std::forward<U>(value)); }
  void unhandled_exception() { result.template emplace<2>(std::current_exception()); }
  void reportLostFailure() {
    if (result.index() == 2 && !failureTaken) logLostFailure(std::get<2>(result));
  }
  T take() {
    if (result.index() == 2) {
      failureTaken = true;
      std::rethrow_exception(std::get<2>(result));
    }
    return std::move(std::get<1>(result));
  }
};

template <>
struct TaskPromise<void> : TaskPromiseBase {
  std::exception_ptr error;

  Task<void> get_return_object();
  void return_void() {}
  void unhandled_exception() { error = std::current_exception(); }
  void reportLostFailure() {
    if (error && !failureTaken) logLostFailure(error);
  }
  void take() {
    failureTaken = true;
    if (error) std::rethrow_exception(error);
  }
};

}  // namespace detail

template <typename T>
class [[nodiscard]] Task {
 public:
  using promise_type = detail::TaskPromise<T>;
  using Handle = std::coroutine_handle<promise_type>;

  Task() = default;
  explicit Task(Handle handle) : handle_(handle) {}
  Task(Task&& other) noexcept : handle_(std::exchange(other.handle_, {})) {}
  Task& operator=(Task&& other) noexcept {
    if (this != &other) {
      release();
      handle_ = std::exchange(other.handle_, {});
    }
    return *this;
  }
  ~Task() { release(); }

  bool done() const { return !handle_ || handle_.done(); }

  // Lets the task go on by itself.
  void detach() && { release(); }

  // One coroutine may await a task, once.
  auto operator co_await() const noexcept {
    struct Awaiter {
      Handle handle;
      bool await_ready() const noexcept { return handle.done(); }
      void await_suspend(std::coroutine_handle<> waiting) const noexcept {
        handle.promise().waiting = waiting;
      }
      T await_resume() const { return handle.promise().take(); }
    };
    return Awaiter{handle_};
  }

 private:
  void release() {
    if (!handle_) return;
    const auto handle = std::exchange(handle_, {});
    if (handle.done()) {
      handle.promise().reportLostFailure();
      handle.destroy();
    } else {
      handle.promise().abandoned = true;
      handle.promise().waiting = {};
    }
  }

  Handle handle_;
};

template <typename T>
Task<T> detail::TaskPromise<T>::get_return_object() {
  return Task<T>(std::coroutine_handle<TaskPromise>::from_promise(*this));
}

inline Task<void> detail::TaskPromise<void>::get_return_object() {
  return Task<void>(std::coroutine_handle<TaskPromise>::from_promise(*this));
}

}  // namespace kit

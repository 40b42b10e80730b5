// What tasks need around them: promises, waiting, time limits, queues.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <type_traits>
#include <vector>

#include <QFutureWatcher>
#include <QString>

#include "kit/clock.h"
#include "kit/task.h"

namespace kit {

// A value that arrives once and may be awaited by many. Copies share it. Completing resumes the
// waiting tasks in their order before it returns, so bring your own state in order first.
template <typename T = void>
class Completer {
  struct Nothing {};
  using Value = std::conditional_t<std::is_void_v<T>, Nothing, T>;
  struct State {
    std::optional<Value> value;
    std::exception_ptr error;
    std::vector<std::coroutine_handle<>> waiting;
    bool done() const { return value || error; }
  };

 public:
  Completer() : state_(std::make_shared<State>()) {}

  bool done() const { return state_->done(); }

  // False when it was complete already; then nothing changes.
  template <typename... U>
  bool complete(U&&... value) const {
    if (done()) return false;
    state_->value.emplace(std::forward<U>(value)...);
    resumeAll();
    return true;
  }
  bool fail(std::exception_ptr error) const {
    if (done()) return false;
    state_->error = std::move(error);
    resumeAll();
    return true;
  }
  template <typename E>
  requires(!std::same_as<std::remove_cvref_t<E>, std::exception_ptr>) bool fail(E error) const {
    return fail(std::make_exception_ptr(std::move(error)));
  }

  // Completes with what a task or another completer brings, once that is there.
  template <typename From>
  void follow(From from) const {
    [](From from, Completer self) -> Task<> {
      try {
        if constexpr (std::is_void_v<T>) {
          co_await from;
          self.complete();
        } else {
          self.complete(co_await from);
        }
      } catch (...) {
        self.fail(std::current_exception());
      }
    }(std::move(from), *this)
                                         .detach();
  }

  auto operator co_await() const noexcept {
    struct Awaiter {
      std::shared_ptr<State> state;
      bool await_ready() const noexcept { return state->done(); }
      void await_suspend(std::coroutine_handle<> waiting) const {
        state->waiting.push_back(waiting);
      }
      T await_resume() const {
        if (state->error) std::rethrow_exception(state->error);
        if constexpr (!std::is_void_v<T>) return *state->value;
      }
    };
    return Awaiter{state_};
  }

 private:
  void resumeAll() const {
    const auto kept = state_;
    for (const auto waiting : std::exchange(kept->waiting, {})) waiting.resume();
  }

  std::shared_ptr<State> state_;
};

// Starts work that nobody awaits; a failure is logged behind its name ("[session] loading plans").
void spawn(Task<> task, QString name);

// The event loop's next turn: what happens now has ended by then.
Task<> nextTurn();
// Calls a function on the event loop's next turn.
void postNextTurn(std::function<void()> call);

Task<> sleep(Clock& clock, Duration delay);

// Waits for a future's result; none when it ends without one.
template <typename T>
Task<std::optional<T>> arrival(QFuture<T> future) {
  const Completer<> finished;
  QFutureWatcher<T> watcher;
  QObject::connect(&watcher, &QFutureWatcherBase::finished, &watcher,
                   [finished] { finished.complete(); });
  watcher.setFuture(future);
  co_await finished;
  co_return future.resultCount() > 0 ? std::optional<T>(future.result()) : std::nullopt;
}

class TimedOut : public std::runtime_error {
 public:
  TimedOut() : std::runtime_error("timed out") {}
};

// Stops waiting after the limit with TimedOut; the task itself goes on.
template <typename T>
Task<T> withTimeout(Clock& clock, Duration limit, Task<T> task) {
  const Completer<T> first;
  const auto timer = clock.after(limit, [first] { first.fail(TimedOut()); });
  first.follow(std::move(task));
  co_return co_await first;
}

// Runs an operation once for all who ask while it runs.
template <typename T>
class SingleFlight {
 public:
  template <typename Start>
  Task<T> run(Start start) {
    const auto slot = slot_;
    if (*slot) {
      const auto shared = **slot;
      co_return co_await shared;
    }
    const Completer<T> shared;
    *slot = shared;
    std::exception_ptr error;
    try {
      if constexpr (std::is_void_v<T>) {
        co_await start();
        slot->reset();
        shared.complete();
        co_return;
      } else {
        T value = co_await start();
        slot->reset();
        shared.complete(value);
        co_return value;
      }
    } catch (...) {
      error = std::current_exception();
    }
    slot->reset();
    shared.fail(error);
    std::rethrow_exception(error);
  }
  bool running() const { return slot_->has_value(); }

 private:
  // Outlives this object for the operation that still runs.
  std::shared_ptr<std::optional<Completer<T>>> slot_ =
      std::make_shared<std::optional<Completer<T>>>();
};

// Runs operations one after another. A failure reaches its own caller; the queue goes on.
class SerialQueue {
 public:
  template <typename Start>
  auto run(Start start) -> std::invoke_result_t<Start> {
    const auto previous = std::exchange(last_, Completer<>());
    const Done done{last_};
    co_await previous;
    co_return co_await start();
  }

 private:
  struct Done {
    Completer<> completer;
    ~Done() { completer.complete(); }
  };
  static Completer<> idle() {
    Completer<> completer;
    completer.complete();
    return completer;
  }
  Completer<> last_ = idle();
};

// Calls the last function given once nothing new has come for the delay.
class Debounce {
 public:
  Debounce(std::shared_ptr<Clock> clock, Duration delay)
      : clock_(std::move(clock)), delay_(delay) {}
  void call(std::function<void()> function) { timer_ = clock_->after(delay_, std::move(function)); }
  void cancel() { timer_.cancel(); }

 private:
  std::shared_ptr<Clock> clock_;
  Duration delay_;
  Timer timer_;
};

// Tells a late answer from the current one: take a token before an await, ask it after.
class Generation {
 public:
  class Token {
   public:
    bool current() const { return *counter_ == mine_; }

   private:
    friend class Generation;
    explicit Token(std::shared_ptr<int> counter) : counter_(std::move(counter)), mine_(*counter_) {}
    std::shared_ptr<int> counter_;
    int mine_;
  };

  // Makes all earlier tokens old.
  Token next() {
    ++*counter_;
    return Token(counter_);
  }
  Token current() const { return Token(counter_); }

 private:
  std::shared_ptr<int> counter_ = std::make_shared<int>(0);
};

}  // namespace kit

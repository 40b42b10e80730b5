// Feed: hands values to whoever listens, on the thread on which they arise.
//
// A Tap ends its listening when it is destroyed; after that its function does not run any more,
// on no thread. A listener may add and end taps, its own too, but must not wait for other threads.
#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

namespace media {

class Tap {
 public:
  Tap() = default;
  explicit Tap(std::function<void()> end) : end_(std::move(end)) {}
  Tap(Tap&& other) noexcept : end_(std::exchange(other.end_, nullptr)) {}
  Tap& operator=(Tap&& other) noexcept {
    if (this != &other) {
      end();
      end_ = std::exchange(other.end_, nullptr);
    }
    return *this;
  }
  ~Tap() { end(); }

  void end() {
    if (auto call = std::exchange(end_, nullptr)) call();
  }
  explicit operator bool() const { return end_ != nullptr; }

 private:
  std::function<void()> end_;
};

template <typename T>
class Feed {
 public:
  using Listener = std::function<void(const T&)>;

  [[nodiscard]] Tap listen(Listener listener) {
    auto entry = std::make_shared<Entry>(Entry{std::move(listener)});
    const std::lock_guard lock(state_->mutex);
    state_->entries.push_back(entry);
    return Tap([state = std::weak_ptr(state_), entry] {
      if (const auto live = state.lock()) {
        const std::lock_guard lock(live->mutex);
        entry->ended = true;
        std::erase(live->entries, entry);
      }
    });
  }

  void send(const T& value) const {
    const auto state = state_;
    const std::lock_guard lock(state->mutex);
    const auto entries = state->entries;
    for (const auto& entry : entries)
      if (!entry->ended) entry->listener(value);
  }

  bool hasListeners() const {
    const std::lock_guard lock(state_->mutex);
    return !state_->entries.empty();
  }

 private:
  struct Entry {
    Listener listener;
    bool ended = false;
  };
  struct State {
    std::recursive_mutex mutex;
    std::vector<std::shared_ptr<Entry>> entries;
  };
  std::shared_ptr<State> state_ = std::make_shared<State>();
};

}  // namespace media

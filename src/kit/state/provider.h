// Providers: constants that say how a value is made. A container (container.h) owns the values.
//
//   const Provider<std::shared_ptr<ApiClient>> apiClientProvider{
//       "apiClient", [](Ref ref) { return std::make_shared<ApiClient>(ref.read(storageProvider));
//       }};
//   const Cell<bool> windowIsSmallProvider{"windowIsSmall", false, Keep::always};
//   const Family<Cell<int>, QString> unreadProvider{"unread", 0};
//
// They are defined in a source file; the header says `extern const`. So they are made once, and no
// file pays for what it only reads. They may be used from main() on, not by other constants.
#pragma once

#include <concepts>
#include <tuple>

#include "kit/log.h"
#include "kit/state/node.h"

namespace kit {

class Ref;

namespace state {

template <typename... Args>
class ArgsKey final : public Key {
 public:
  explicit ArgsKey(Args... args) : args(std::move(args)...) {}
  bool equals(const Key& other) const override {
    const auto* same = dynamic_cast<const ArgsKey*>(&other);
    return same && same->args == args;
  }
  std::tuple<Args...> args;
};

template <typename T>
using ListenerCall = std::function<void(const T* previous, const T& next)>;

template <typename T>
struct Listener {
  ListenerCall<T> call;
  bool active = true;
};

template <typename T>
bool sameValue(const T& a, const T& b) {
  if constexpr (std::equality_comparable<T>) {
    return a == b;
  } else {
    return false;
  }
}

// A node with a value of one type and its listeners.
template <typename T>
class ValueNode : public Node {
 public:
  const T& value() {
    refresh();
    return *value_;
  }
  bool hasValue() const { return value_ && !forgotten_; }
  // What is there, without building anything.
  const T& current() const { return *value_; }

  void publish(T next, bool notify) {
    const bool first = !value_;
    forgotten_ = false;
    auto previous = std::exchange(value_, std::move(next));
    if (first || !notify || disposed()) return;
    announce([self = std::static_pointer_cast<ValueNode>(shared_from_this()),
              previous = std::move(*previous), next = *value_] { self->deliver(&previous, next); });
  }
  void publishIfChanged(T next) {
    const bool changed = !value_ || !sameValue(*value_, next);
    publish(std::move(next), changed);
  }

  std::shared_ptr<Listener<T>> addListener(ListenerCall<T> call) {
    auto listener = std::make_shared<Listener<T>>(std::move(call));
    listeners_.push_back(listener);
    return listener;
  }
  void removeListener(const std::shared_ptr<Listener<T>>& listener) {
    listener->active = false;
    std::erase(listeners_, listener);
    if (!disposed()) graph().checkUse(*this);
  }

 protected:
  bool hasListeners() const override { return !listeners_.empty(); }
  void forgetValue() { value_.reset(); }

 private:
  void deliver(const T* previous, const T& next) {
    for (const auto& listener : std::vector(listeners_)) {
      if (!listener->active) continue;
      try {
        listener->call(previous, next);
      } catch (...) {
        logError(QStringLiteral("a listener of ") + name() + QStringLiteral(" failed: ") +
                 currentErrorText());
      }
    }
  }

  std::optional<T> value_;
  std::vector<std::shared_ptr<Listener<T>>> listeners_;
};

}  // namespace state

// Anything that can be read, watched and listened to as a T.
template <typename T>
class Readable {
 public:
  using Value = T;

  const state::DefinitionPtr& definition() const { return definition_; }
  state::ValueNode<T>& node(state::Graph& graph) const {
    return static_cast<state::ValueNode<T>&>(graph.node(definition_, key_));
  }

  friend bool operator==(const Readable& a, const Readable& b) {
    return a.definition_ == b.definition_ &&
           (a.key_ == b.key_ || (a.key_ && b.key_ && a.key_->equals(*b.key_)));
  }

 protected:
  Readable(state::DefinitionPtr definition, std::shared_ptr<const state::Key> key = nullptr)
      : definition_(std::move(definition)), key_(std::move(key)) {}

 private:
  state::DefinitionPtr definition_;
  std::shared_ptr<const state::Key> key_;
};

// A value made from other values. It is made anew when one that it watched has changed.
template <typename T>
class Provider : public Readable<T> {
 public:
  static constexpr Keep usualKeep = Keep::always;

  template <typename Build>
  requires std::invocable<Build, Ref> Provider(const char* name, Build build, Keep keep = usualKeep)
      : Provider(define<>(name, std::move(build), keep)) {}

  explicit Provider(state::DefinitionPtr definition,
                    std::shared_ptr<const state::Key> key = nullptr)
      : Readable<T>(std::move(definition), std::move(key)) {}

  template <typename... Args, typename Build>
  static state::DefinitionPtr define(const char* name, Build build, Keep keep);
};

// A value that anybody may write.
template <typename T>
class Cell : public Readable<T> {
 public:
  static constexpr Keep usualKeep = Keep::session;

  explicit Cell(const char* name, T initial = T(), Keep keep = usualKeep)
      : Cell(define<>(name, std::move(initial), keep)) {}

  explicit Cell(state::DefinitionPtr definition, std::shared_ptr<const state::Key> key = nullptr)
      : Readable<T>(std::move(definition), std::move(key)) {}

  template <typename... Args>
  static state::DefinitionPtr define(const char* name, T initial, Keep keep);
};

// Providers by argument: `chatProvider(meetingId)`. Arguments are compared with ==.
template <typename P, typename... Args>
class Family {
 public:
  template <typename Make>
  explicit Family(const char* name, Make make, Keep keep = P::usualKeep)
      : definition_(P::template define<Args...>(name, std::move(make), keep)) {}
  // For holders, which are made from the arguments alone.
  explicit Family(const char* name, Keep keep = P::usualKeep)
      : definition_(P::template define<Args...>(name, keep)) {}

  P operator()(Args... args) const {
    return P(definition_, std::make_shared<state::ArgsKey<Args...>>(std::move(args)...));
  }
  const state::DefinitionPtr& definition() const { return definition_; }

 private:
  state::DefinitionPtr definition_;
};

}  // namespace kit

// The state container: owns every provided value, makes each on first use.
#pragma once

#include "kit/state/provider.h"

namespace kit {

template <typename N>
class NotifierProvider;
template <typename T>
class AsyncProvider;
template <typename T>
class Completer;

// A listener's life: destroying it ends the listening.
class [[nodiscard]] Subscription {
 public:
  Subscription() = default;
  explicit Subscription(std::function<void()> end) : end_(std::move(end)) {}
  Subscription(Subscription&& other) noexcept : end_(std::exchange(other.end_, nullptr)) {}
  Subscription& operator=(Subscription&& other) noexcept {
    cancel();
    end_ = std::exchange(other.end_, nullptr);
    return *this;
  }
  ~Subscription() { cancel(); }
  void cancel() {
    if (const auto end = std::exchange(end_, nullptr)) end();
  }

 private:
  std::function<void()> end_;
};

enum class Fire { onChange, atOnceToo };

namespace state {

// The calls that a container and a Ref have in common.
class Reader {
 public:
  // The value now, made if it must be; no lasting tie.
  template <typename T>
  T read(const Readable<T>& provider) const {
    return provider.node(graph()).value();
  }

  // The holder behind a notifier provider, for calling it.
  template <typename N>
  std::shared_ptr<N> holder(const NotifierProvider<N>& provider) const;

  // Ends with the load that runs now, or that ran last; see future() in async_provider.h.
  template <typename T>
  Completer<T> arrivalOf(const AsyncProvider<T>& provider) const;

  template <typename T>
  void set(const Cell<T>& cell, std::type_identity_t<T> value) const {
    auto& node = cell.node(graph());
    node.refresh();
    node.publishIfChanged(std::move(value));
  }

  // Makes the value anew: at once when somebody listens, else on its next use.
  template <typename T>
  void invalidate(const Readable<T>& provider) const {
    provider.node(graph()).invalidate();
  }

  // Somebody else uses the program now: what is kept for the session is made anew. Everybody sees
  // that together with what the caller writes next.
  void endSession() const { graph().endSession(); }

  // Calls `call(previous, next)`; `previous` is null when called at once and nothing was before.
  template <typename T>
  Subscription subscribe(const Readable<T>& provider, ListenerCall<std::type_identity_t<T>> call,
                         Fire fire = Fire::onChange) const {
    auto& node = provider.node(graph());
    node.refresh();
    auto listener = node.addListener(std::move(call));
    const auto weak =
        std::weak_ptr(std::static_pointer_cast<ValueNode<T>>(node.shared_from_this()));
    if (fire == Fire::atOnceToo) {
      const T now = node.current();
      listener->call(nullptr, now);
    }
    return Subscription([weak, listener] {
      listener->active = false;
      if (const auto kept = weak.lock()) kept->removeListener(listener);
    });
  }

  // Keeps an auto-disposing value for as long as the handle lives.
  template <typename T>
  Subscription keep(const Readable<T>& provider) const {
    return keepNode(provider.node(graph()));
  }

 protected:
  ~Reader() = default;
  virtual Graph& graph() const = 0;
  static Subscription keepNode(Node& node);
};

}  // namespace state

// A replacement for tests and hosts: see overrideWith.
struct Override {
  state::DefinitionPtr original;
  state::DefinitionPtr by;
};

class Container final : public state::Reader {
 public:
  explicit Container(const std::vector<Override>& overrides = {});
  ~Container();
  Container(const Container&) = delete;
  Container& operator=(const Container&) = delete;

 private:
  state::Graph& graph() const override { return *graph_; }
  std::unique_ptr<state::Graph> graph_;
};

// What a provider's builder and a holder see of the container. Copies are cheap and may outlive
// the value and the container; ask alive() after every await before using one again.
class Ref final : public state::Reader {
 public:
  explicit Ref(std::shared_ptr<state::Node> node, bool thisBuildOnly = true)
      : node_(std::move(node)), life_(node_->life()), build_(thisBuildOnly ? node_->build() : -1) {}

  // False once the value is disposed, or its session has ended; for a builder's own Ref also once
  // it was built anew.
  bool alive() const { return life_ == node_->life() && (build_ < 0 || build_ == node_->build()); }

  // The value now, and a tie: when it changes, the value being built is built anew.
  template <typename T>
  T watch(const Readable<T>& provider) const {
    auto& other = provider.node(graph());
    T value = other.value();
    node_->dependOn(other);
    return value;
  }

  // Listens until the value is disposed or built anew.
  template <typename T>
  void listen(const Readable<T>& provider, state::ListenerCall<std::type_identity_t<T>> call,
              Fire fire = Fire::onChange) const {
    auto subscription = std::make_shared<Subscription>(subscribe(provider, std::move(call), fire));
    node_->onDispose([subscription] { subscription->cancel(); });
  }

  void onDispose(std::function<void()> call) const { node_->onDispose(std::move(call)); }
  // Keeps this very value, for the length of an operation.
  Subscription keepSelf() const { return keepNode(*node_); }

 private:
  state::Graph& graph() const override;
  std::shared_ptr<state::Node> node_;
  int life_;
  int build_;
};

// Override{...}: the provider's value is made by `build(ref)` (for families: `build(ref,
// args...)`).
template <typename P, typename Build>
requires std::invocable<Build, Ref> Override overrideWith(const P& provider, Build build) {
  return {provider.definition(), P::template define<>("override", std::move(build), Keep::always)};
}
template <typename T>
Override overrideWith(const Cell<T>& cell, T initial) {
  return {cell.definition(),
          Cell<T>::template define<>("override", std::move(initial), Keep::always)};
}
template <typename P, typename... Args, typename Build>
Override overrideWith(const Family<P, Args...>& family, Build build) {
  return {family.definition(),
          P::template define<Args...>("override", std::move(build), Keep::always)};
}

namespace state {

template <typename T, typename Build, typename... Args>
class BuiltNode final : public ValueNode<T> {
 public:
  BuiltNode(Build build, std::tuple<Args...> args)
      : build_(std::move(build)), args_(std::move(args)) {}

 protected:
  void buildValue() override {
    this->publishIfChanged(std::apply(
        [this](const Args&... args) -> T { return build_(Ref(this->shared_from_this()), args...); },
        args_));
  }
  void dropValue() override { this->forgetValue(); }

 private:
  Build build_;
  std::tuple<Args...> args_;
};

template <typename T>
class CellNode final : public ValueNode<T> {
 public:
  explicit CellNode(T initial) : initial_(std::move(initial)) {}

 protected:
  void buildValue() override { this->publishIfChanged(initial_); }

 private:
  T initial_;
};

template <typename... Args>
std::tuple<Args...> argsOf(const std::shared_ptr<const Key>& key) {
  if constexpr (sizeof...(Args) == 0) {
    return {};
  } else {
    return static_cast<const ArgsKey<Args...>&>(*key).args;
  }
}

DefinitionPtr makeDefinition(
    const char* name, Keep keep,
    std::function<std::shared_ptr<Node>(const std::shared_ptr<const Key>&)> makeNode);

}  // namespace state

template <typename T>
template <typename... Args, typename Build>
state::DefinitionPtr Provider<T>::define(const char* name, Build build, Keep keep) {
  return state::makeDefinition(name, keep, [build = std::move(build)](const auto& key) {
    return std::make_shared<state::BuiltNode<T, Build, Args...>>(build,
                                                                 state::argsOf<Args...>(key));
  });
}

template <typename T>
template <typename... Args>
state::DefinitionPtr Cell<T>::define(const char* name, T initial, Keep keep) {
  return state::makeDefinition(name, keep, [initial = std::move(initial)](const auto&) {
    return std::make_shared<state::CellNode<T>>(initial);
  });
}

}  // namespace kit

// Values that a task brings.
//
//   const AsyncProvider<ServerConfig> serverConfigProvider{
//       "serverConfig", [](Ref ref) -> Task<ServerConfig> { … }};
//
//   ref.watch(serverConfigProvider)              AsyncValue<ServerConfig>
//   co_await future(ref, serverConfigProvider)   ServerConfig, or the load's exception
#pragma once

#include "kit/state/async_value.h"
#include "kit/state/container.h"
#include "kit/tasks.h"

namespace kit {

namespace state {

// Publishes an AsyncValue while a task loads it, and offers the same load as a Completer to those
// who await it. Each build starts a load that remembers its build number and the node's life; when
// it ends, it compares both to learn whether its result still counts.
template <typename T>
class AsyncNode : public ValueNode<AsyncValue<T>> {
 public:
  // Ends with the load that runs now.
  Completer<T> arrival() const { return arrival_; }

 protected:
  void buildValue() override {
    using Value = AsyncValue<T>;
    const bool another = this->forgotten_;
    // The new completer has to be in place before load() runs, because load() takes its copy of
    // arrival_ as the one to settle.
    const Completer<T> before = std::exchange(arrival_, Completer<T>());
    inBuild_ = true;
    early_.reset();
    load(std::static_pointer_cast<AsyncNode>(this->shared_from_this()), start(), this->build())
        .detach();
    inBuild_ = false;
    // A load that ended during the call above left its result in early_, so no loading state is
    // published in between. Otherwise the present value is marked as loading, or an empty loading
    // value stands in when there is none.
    Value next = early_ ? *early_ : this->hasValue() ? this->current().reloading() : Value();
    this->publishIfChanged(std::move(next));
    // Whoever waited for the load that this one replaces now waits for this one.
    if (!before.done() && !another) before.follow(arrival_);
  }
  virtual Task<T> start() = 0;

 private:
  // Static and given a shared pointer, so the node stays alive across the await even when nobody
  // else holds it.
  static Task<> load(std::shared_ptr<AsyncNode> node, Task<T> task, int build) {
    const auto arrival = node->arrival_;
    const int life = node->life();
    std::optional<T> data;
    std::exception_ptr error;
    try {
      data = co_await task;
    } catch (...) {
      error = std::current_exception();
    }
    // In another life of the node, this load still settles its own waiters but leaves the node's
    // value alone.
    if (node->life() != life) {
      if (error)
        arrival.fail(error);
      else
        arrival.complete(std::move(*data));
      co_return;
    }
    // A newer build has taken over, so this outcome is dropped, an error included; waiters that
    // buildValue() passed on get the newer one.
    if (node->build() != build) co_return;
    const AsyncValue<T> previous = node->hasValue() ? node->current() : AsyncValue<T>();
    // The data are copied here because they are moved to the waiters below. A failure keeps the
    // data of the previous value.
    auto next = error ? AsyncValue<T>::ofError(error, previous) : AsyncValue<T>::ofData(*data);
    if (node->inBuild_)
      node->early_ = std::move(next);
    else
      node->publishIfChanged(std::move(next));
    if (error)
      arrival.fail(error);
    else
      arrival.complete(std::move(*data));
  }

  Completer<T> arrival_;
  std::optional<AsyncValue<T>> early_;
  bool inBuild_ = false;
};

template <typename T, typename Build, typename... Args>
class BuiltAsyncNode final : public AsyncNode<T> {
 public:
  BuiltAsyncNode(Build build, std::tuple<Args...> args)
      : build_(std::move(build)), args_(std::move(args)) {}

 protected:
  // A coroutine lambda reads its captures from the closure object, so build_ must outlive the
  // task. The node owns it, and load() holds the node until the task has ended.
  Task<T> start() override {
    return std::apply(
        [this](const Args&... args) { return build_(Ref(this->shared_from_this()), args...); },
        args_);
  }

 private:
  Build build_;
  std::tuple<Args...> args_;
};

}  // namespace state

template <typename T>
class AsyncProvider : public Readable<AsyncValue<T>> {
 public:
  static constexpr Keep usualKeep = Keep::always;

  template <typename Build>
    requires std::invocable<Build, Ref>
  AsyncProvider(const char* name, Build build, Keep keep = usualKeep)
      : AsyncProvider(define<>(name, std::move(build), keep)) {}

  explicit AsyncProvider(state::DefinitionPtr definition,
                         std::shared_ptr<const state::Key> key = nullptr)
      : Readable<AsyncValue<T>>(std::move(definition), std::move(key)) {}

  template <typename... Args, typename Build>
  static state::DefinitionPtr define(const char* name, Build build, Keep keep) {
    // The factory can be called for several keys, so each node gets its own copy of the build
    // function and the arguments unpacked from its key.
    return state::makeDefinition(name, keep, [build = std::move(build)](const auto& key) {
      return std::make_shared<state::BuiltAsyncNode<T, Build, Args...>>(
          build, state::argsOf<Args...>(key));
    });
  }
};

template <typename T>
Completer<T> state::Reader::arrivalOf(const AsyncProvider<T>& provider) const {
  // The cast relies on the definition making an AsyncNode<T>, as define() does.
  auto& node = static_cast<AsyncNode<T>&>(provider.node(graph()));
  // Comes before arrival(), since a rebuild would replace the completer.
  node.refresh();
  return node.arrival();
}

// Waits for the data, keeping an auto-disposing value meanwhile. The data are those of the newest
// load when the value is loaded anew while one waits.
template <typename R, typename T>
Task<T> future(const R& reader, AsyncProvider<T> provider) {
  // A local of the coroutine, so the hold lasts until the await is over.
  const auto kept = reader.keep(provider);
  const auto arrival = reader.arrivalOf(provider);
  co_return co_await arrival;
}

}  // namespace kit

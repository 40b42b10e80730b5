// State holders: an object that owns one value, changes it and is called by others.
//
//   class AuthNotifier : public Notifier<AuthState> {
//     AuthState build() override { return AuthState::initial(); }
//    public:
//     Task<> signIn(QString email, QString password) {
//       const auto kept = self();               // first line of every coroutine
//       setState(AuthState::loading());
//       const auto user = co_await ref().read(authRepositoryProvider)->signIn(email, password);
//       if (!alive()) co_return;                // after every await
//       setState(AuthState::authenticated(user));
//     }
//   };
//   const NotifierProvider<AuthNotifier> authProvider{"auth"};
//
//   ref.read(authProvider)            the value
//   ref.holder(authProvider)->…       the holder
#pragma once

#include "kit/state/container.h"

namespace kit {

namespace state {
template <typename N, typename... Args>
class NotifierNode;
}

template <typename T>
class Notifier : public std::enable_shared_from_this<Notifier<T>> {
 public:
  using Value = T;
  virtual ~Notifier() = default;

  const T& state() const { return node_->current(); }
  // False once the holder is disposed or its session has ended: then its memory lives, but its
  // state is nobody's any more.
  bool alive() const { return ref_ && ref_->alive(); }

 protected:
  // Makes the first value, and a new one whenever a watched value has changed.
  virtual T build() = 0;
  // Whether a new value is a change that others hear of.
  virtual bool updateShouldNotify(const T& previous, const T& next) const {
    return !state::sameValue(previous, next);
  }

  void setState(T next) {
    if (!alive()) return logWarning(QStringLiteral("a disposed holder was written to"));
    const bool notify = !node_->hasValue() || updateShouldNotify(node_->current(), next);
    node_->publish(std::move(next), notify);
  }

  const Ref& ref() const { return *ref_; }
  // Keeps this object's memory while a coroutine of it runs.
  std::shared_ptr<const void> self() const { return this->shared_from_this(); }

 private:
  template <typename N, typename... Args>
  friend class state::NotifierNode;

  std::shared_ptr<state::ValueNode<T>> node_;
  std::optional<Ref> ref_;
};

template <typename N>
class NotifierProvider : public Readable<typename N::Value> {
 public:
  static constexpr Keep usualKeep = Keep::session;

  explicit NotifierProvider(const char* name, Keep keep = usualKeep)
      : NotifierProvider(define<>(name, keep)) {}

  explicit NotifierProvider(state::DefinitionPtr definition,
                            std::shared_ptr<const state::Key> key = nullptr)
      : Readable<typename N::Value>(std::move(definition), std::move(key)) {}

  template <typename... Args>
  static state::DefinitionPtr define(const char* name, Keep keep) {
    return define<Args...>(
        name, [](Ref, const Args&... args) { return std::make_shared<N>(args...); }, keep);
  }
  // `make(ref, args...)` gives a std::shared_ptr to the holder; tests hand over a subclass.
  template <typename... Args, typename Make>
  static state::DefinitionPtr define(const char* name, Make make, Keep keep);
};

namespace state {

template <typename N>
class HolderNode : public ValueNode<typename N::Value> {
 public:
  const std::shared_ptr<N>& holder() const { return holder_; }

 protected:
  void release() override { holder_.reset(); }
  std::shared_ptr<N> holder_;
};

template <typename N, typename... Args>
class NotifierNode final : public HolderNode<N> {
 public:
  using T = typename N::Value;
  using Make = std::function<std::shared_ptr<N>(Ref, const Args&...)>;
  NotifierNode(Make make, std::tuple<Args...> args)
      : make_(std::move(make)), args_(std::move(args)) {}

 protected:
  void buildValue() override {
    if (!this->holder_) attach();
    Notifier<T>& holder = *this->holder_;
    T next = holder.build();
    const bool notify = !this->hasValue() || holder.updateShouldNotify(this->current(), next);
    this->publish(std::move(next), notify);
  }

 private:
  void attach() {
    const auto self = std::static_pointer_cast<ValueNode<T>>(this->shared_from_this());
    this->holder_ =
        std::apply([&](const Args&... args) { return make_(Ref(self, false), args...); }, args_);
    Notifier<T>& holder = *this->holder_;
    holder.node_ = self;
    holder.ref_.emplace(self, false);
  }

  Make make_;
  std::tuple<Args...> args_;
};

template <typename N>
std::shared_ptr<N> Reader::holder(const NotifierProvider<N>& provider) const {
  auto& node = static_cast<HolderNode<N>&>(provider.node(graph()));
  // While it is being built, a holder can already be called by what it calls.
  if (!node.holder()) node.refresh();
  return node.holder();
}

}  // namespace state

template <typename N>
template <typename... Args, typename Make>
state::DefinitionPtr NotifierProvider<N>::define(const char* name, Make make, Keep keep) {
  return state::makeDefinition(name, keep, [make = std::move(make)](const auto& key) {
    return std::make_shared<state::NotifierNode<N, Args...>>(make, state::argsOf<Args...>(key));
  });
}

}  // namespace kit

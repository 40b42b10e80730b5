#include "kit/state/node.h"

#include <algorithm>
#include <stdexcept>

#include "kit/log.h"

namespace kit::state {

void Node::refresh() {
  if (disposed_ || freshness_ == Freshness::fresh) return;
  if (building_)
    throw std::logic_error(("provider " + name() + " is made from itself").toStdString());
  if (freshness_ == Freshness::suspect) {
    // A dependency that really changes marks this node stale.
    for (const auto& dependency : std::vector(dependencies_)) dependency->refresh();
    if (freshness_ == Freshness::suspect) {
      freshness_ = Freshness::fresh;
      return;
    }
  }
  const auto kept = shared_from_this();
  runDisposers();
  // The old links are dropped after the build, so that shared dependencies survive it.
  const auto before = std::exchange(dependencies_, {});
  for (const auto& dependency : before) std::erase(dependency->dependents_, this);
  ++buildNumber_;
  building_ = true;
  freshness_ = Freshness::fresh;
  try {
    buildValue();
  } catch (...) {
    building_ = false;
    freshness_ = Freshness::stale;
    throw;
  }
  building_ = false;
  for (const auto& dependency : before) graph_->checkUse(*dependency);
}

void Node::invalidate() {
  if (disposed_) return;
  makeStale();
  graph_->settle();
}

void Node::makeStale() {
  freshness_ = Freshness::stale;
  suspectDependents(false);
  if (hasListeners()) graph_->wake(*this);
}

void Node::forget() {
  const auto kept = shared_from_this();
  forgotten_ = true;
  ++life_;
  runDisposers();
  release();
  makeStale();
}

void Node::dispose() {
  if (disposed_) return;
  const auto kept = shared_from_this();
  disposed_ = true;
  ++life_;
  runDisposers();
  release();
  for (const auto& dependency : std::exchange(dependencies_, {})) {
    std::erase(dependency->dependents_, this);
    graph_->checkUse(*dependency);
  }
}

void Node::dependOn(Node& other) {
  if (disposed_ || std::ranges::find(other.dependents_, this) != other.dependents_.end()) return;
  other.dependents_.push_back(this);
  dependencies_.push_back(other.shared_from_this());
}

void Node::unhold() {
  --holds_;
  if (!disposed_) graph_->checkUse(*this);
}

void Node::announce(std::function<void()> deliver) {
  suspectDependents(true);
  graph_->enqueue(std::move(deliver));
  if (!building_) graph_->settle();
}

void Node::suspectDependents(bool direct) {
  for (auto* dependent : dependents_) {
    const bool known = dependent->freshness_ != Freshness::fresh;
    if (direct)
      dependent->freshness_ = Freshness::stale;
    else if (!known)
      dependent->freshness_ = Freshness::suspect;
    if (known) continue;
    if (dependent->hasListeners()) graph_->wake(*dependent);
    dependent->suspectDependents(false);
  }
}

void Node::runDisposers() {
  auto disposers = std::exchange(disposers_, {});
  for (auto call = disposers.rbegin(); call != disposers.rend(); ++call) (*call)();
}

Graph::~Graph() {
  // Youngest first: what was made last may still use what was made before it.
  for (auto definition = order_.rbegin(); definition != order_.rend(); ++definition)
    for (const auto& node : std::vector(nodes_[*definition])) node->dispose();
  // Only now: the end of one value may still want another.
  for (const auto* definition : order_)
    for (const auto& node : nodes_[definition]) node->dropValue();
}

Node& Graph::node(const DefinitionPtr& definition, const std::shared_ptr<const Key>& key) {
  auto& members = nodes_[definition.get()];
  for (const auto& node : members)
    if (key ? node->key_->equals(*key) : !node->key_) return *node;
  if (members.empty()) order_.push_back(definition.get());

  const auto replaced = overrides_.find(definition.get());
  const auto node = (replaced == overrides_.end() ? definition : replaced->second)->makeNode(key);
  node->graph_ = this;
  node->definition_ = definition;
  node->key_ = key;
  members.push_back(node);
  checkUse(*node);
  return *node;
}

void Graph::endSession() {
  for (const auto* definition : std::vector(order_))
    if (definition->keep == Keep::session)
      for (const auto& node : std::vector(nodes_[definition])) node->forget();
}

void Graph::settle() {
  if (settling_) return;
  settling_ = true;
  while (!changes_.empty() || !awake_.empty()) {
    const auto changes = std::exchange(changes_, {});
    for (const auto& deliver : changes) deliver();
    // Writes made while these were delivered come first: listeners see every change in its order.
    if (!changes_.empty()) continue;
    for (const auto& woken : std::exchange(awake_, {})) {
      const auto node = woken.lock();
      if (!node) continue;
      try {
        node->refresh();
      } catch (...) {
        logError(QStringLiteral("building ") + node->name() + QStringLiteral(" failed: ") +
                 currentErrorText());
      }
    }
  }
  settling_ = false;
}

void Graph::checkUse(Node& node) {
  if (node.definition_->keep != Keep::whileUsed || node.checkScheduled_ || node.disposed_ ||
      node.inUse())
    return;
  node.checkScheduled_ = true;
  QMetaObject::invokeMethod(
      &postbox_,
      [this, weak = node.weak_from_this()] {
        if (const auto kept = weak.lock()) disposeIfUnused(kept);
      },
      Qt::QueuedConnection);
}

void Graph::disposeIfUnused(const std::shared_ptr<Node>& node) {
  node->checkScheduled_ = false;
  if (node->disposed_ || node->inUse()) return;
  const auto* definition = node->definition_.get();
  auto& members = nodes_[definition];
  std::erase(members, node);
  if (members.empty()) {
    nodes_.erase(definition);
    std::erase(order_, definition);
  }
  node->dispose();
  node->dropValue();
}

}  // namespace kit::state

/*
 * Ties containers and references to the graph of nodes. Overrides enter the graph while the
 * container is constructed, and a Ref reaches the graph only through its node, throwing once that
 * node is disposed.
 */
#include "kit/state/container.h"

namespace kit {

Container::Container(const std::vector<Override>& overrides)
    : graph_(std::make_unique<state::Graph>()) {
  for (const auto& [original, by] : overrides) graph_->replace(original, by);
}

Container::~Container() = default;

state::Graph& Ref::graph() const {
  if (node_->disposed())
    throw std::logic_error(("use of " + node_->name() + " after its end").toStdString());
  return node_->graph();
}

Subscription state::Reader::keepNode(Node& node) {
  node.hold();
  // The weak pointer keeps the subscription from owning the node; ending it after the node is gone
  // does nothing.
  return Subscription([weak = node.weak_from_this()] {
    if (const auto kept = weak.lock()) kept->unhold();
  });
}

state::DefinitionPtr state::makeDefinition(
    const char* name, Keep keep,
    std::function<std::shared_ptr<Node>(const std::shared_ptr<const Key>&)> makeNode) {
  return std::make_shared<Definition>(
      Definition{QString::fromUtf8(name), keep, std::move(makeNode)});
}

}  // namespace kit

// The container's inner graph: one node for each provided value, linked to what it was made from.
// Programs use container.h; this header is for the kinds of providers.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <unordered_map>
#include <utility>
#include <vector>

#include <QObject>
#include <QString>

namespace kit {

// Values are kept until the container ends, until the user's session does, or only while somebody
// uses them. Where nothing is said, what somebody writes (cells and holders) is kept for the
// session, and what is made from other values always: it changes with them.
enum class Keep { always, session, whileUsed };

}  // namespace kit

namespace kit::state {

class Graph;
class Node;

// The argument of a family's member.
class Key {
 public:
  virtual ~Key() = default;
  virtual bool equals(const Key& other) const = 0;
};

// What a provider constant stands for: how to make the node of one value.
struct Definition {
  QString name;
  Keep keep = Keep::always;
  std::function<std::shared_ptr<Node>(const std::shared_ptr<const Key>&)> makeNode;
};
using DefinitionPtr = std::shared_ptr<Definition>;

class Node : public std::enable_shared_from_this<Node> {
 public:
  virtual ~Node() = default;

  // Builds the value when it was never built or something it was made from has changed.
  void refresh();
  // The value will be built anew before anybody sees it again.
  void invalidate();
  // The same for what was made from it and for whoever listens, but nothing of the old value goes
  // into the new one, and whoever still works for the old one is no longer alive.
  void forget();
  void dispose();
  bool disposed() const { return disposed_; }
  // Changes when the value is forgotten or disposed.
  int life() const { return life_; }
  int build() const { return buildNumber_; }

  void dependOn(Node& other);
  void onDispose(std::function<void()> call) { disposers_.push_back(std::move(call)); }
  // Counts one more reason to keep an auto-disposing value.
  void hold() { ++holds_; }
  void unhold();

  Graph& graph() const { return *graph_; }
  const QString& name() const { return definition_->name; }

 protected:
  virtual void buildValue() = 0;
  virtual bool hasListeners() const = 0;
  virtual void release() {}
  // Nobody will ask for the value again. It may hold its own Ref, and so this node.
  virtual void dropValue() {}
  // Tells listeners and dependents of a change; `deliver` calls the listeners.
  void announce(std::function<void()> deliver);
  bool forgotten_ = false;

 private:
  friend class Graph;
  void makeStale();
  bool inUse() const { return holds_ > 0 || !dependents_.empty() || hasListeners(); }
  void suspectDependents(bool direct);
  void runDisposers();

  enum class Freshness { fresh, suspect, stale };

  Graph* graph_ = nullptr;
  DefinitionPtr definition_;
  std::shared_ptr<const Key> key_;
  std::vector<std::shared_ptr<Node>> dependencies_;
  std::vector<Node*> dependents_;
  std::vector<std::function<void()>> disposers_;
  Freshness freshness_ = Freshness::stale;
  int buildNumber_ = 0;
  int life_ = 0;
  int holds_ = 0;
  bool building_ = false;
  bool disposed_ = false;
  bool checkScheduled_ = false;
};

class Graph {
 public:
  ~Graph();

  Node& node(const DefinitionPtr& definition, const std::shared_ptr<const Key>& key);
  void replace(const DefinitionPtr& original, DefinitionPtr by) {
    overrides_[original.get()] = std::move(by);
  }

  void enqueue(std::function<void()> deliver) { changes_.push_back(std::move(deliver)); }
  void wake(Node& node) { awake_.push_back(node.weak_from_this()); }
  // Delivers changes in their order and rebuilds what is listened to, until all is quiet.
  void settle();
  // Forgets what belongs to the session. It is made anew with the next write, or on its next use.
  void endSession();
  // Disposes the node on the event loop's next turn if nobody uses it by then.
  void checkUse(Node& node);

 private:
  void disposeIfUnused(const std::shared_ptr<Node>& node);

  std::unordered_map<const Definition*, std::vector<std::shared_ptr<Node>>> nodes_;
  std::vector<const Definition*> order_;
  std::unordered_map<const Definition*, DefinitionPtr> overrides_;
  std::vector<std::function<void()>> changes_;
  std::vector<std::weak_ptr<Node>> awake_;
  bool settling_ = false;
  QObject postbox_;
};

}  // namespace kit::state

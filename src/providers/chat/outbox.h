// Messages on their way to the service, in the order they were written. Each goes out again, under
// its own id, until the service's copy of it has come back.
#pragma once

#include <functional>
#include <vector>

#include <QStringList>

#include "kit/clock.h"
#include "kit/json.h"

namespace providers {

class Outbox {
 public:
  struct Events {
    std::function<bool(const kit::Json&)> transmit;  // false when the line is down
    // On a line that works, or on two that ended instead.
    std::function<void(const QString&)> unanswered;
  };

  Outbox(std::shared_ptr<kit::Clock> clock, Events events)
      : clock_(std::move(clock)), events_(std::move(events)) {}

  void add(const QString& id, kit::Json payload);
  void remove(const QString& id);
  bool contains(const QString& id) const { return find(id) != entries_.end(); }
  QStringList waiting() const;

  // Sends what waits. After the line was lost nobody knows what arrived: then hold back until the
  // service has told, and flush.
  void flush();
  void holdBack();
  // Stops trying, until it is asked to try again.
  void rest(const QString& id);
  void tryAgain(const QString& id);

 private:
  enum class Stage { waits, sent, rests };
  struct Entry {
    QString id;
    kit::Json payload;
    Stage stage = Stage::waits;
    int drops = 0;  // of the line, when this was the first without an answer
    kit::Timer timeout;
  };
  using Entries = std::vector<Entry>;
  Entries::const_iterator find(const QString& id) const;
  void setStage(const QString& id, Stage stage);
  void sendWaiting();

  std::shared_ptr<kit::Clock> clock_;
  Events events_;
  Entries entries_;
  bool heldBack_ = false;
};

}  // namespace providers

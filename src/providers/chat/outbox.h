// Messages on their way to the service, and changes of messages, in the order they were made. Each
// goes out again, under its own id, until the service has answered it.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include <QStringList>

#include "kit/clock.h"
#include "kit/json.h"

namespace providers {

class Outbox {
 public:
  struct Letter {
    QString destination;
    kit::Json payload;
  };
  struct Events {
    std::function<bool(const Letter&)> transmit;  // false when the line is down
    // On a line that works, or on two that ended instead.
    std::function<void(const QString&)> unanswered;
  };

  Outbox(std::shared_ptr<kit::Clock> clock, Events events)
      : clock_(std::move(clock)), events_(std::move(events)) {}

  // A newer letter of the same id takes the place of one that waits. One that is on its way is
  // answered first.
  void add(const QString& id, Letter letter);
  void remove(const QString& id);
  // The service has acted on what was sent last under this id.
  void answered(const QString& id);
  bool contains(const QString& id) const { return find(id) != entries_.end(); }
  // Null without one.
  const Letter* newest(const QString& id) const;
  // What waits, was given up, or has had no answer for so long that the line must be dead.
  QStringList unsent() const;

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
    Letter letter;
    std::optional<Letter> newer = {};
    Stage stage = Stage::waits;
    kit::Duration sentAt = {};
    int drops = 0;  // of the line, when this was the first without an answer
    kit::Timer timeout = {};

    void setStage(Stage next);
  };
  using Entries = std::vector<Entry>;
  Entries::const_iterator find(const QString& id) const;
  Entry* entry(const QString& id);
  void sendWaiting();

  std::shared_ptr<kit::Clock> clock_;
  Events events_;
  Entries entries_;
  bool heldBack_ = false;
};

}  // namespace providers

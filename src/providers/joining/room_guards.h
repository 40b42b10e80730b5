// Ways into and out of a meeting that the router asks about.
#pragma once

#include <functional>
#include <optional>

#include <QSet>

#include "kit/state/notifier.h"
#include "kit/task.h"

namespace providers {

// The meetings left in this run: nobody is taken back into one unasked.
class RoomReentryGuard : public kit::Notifier<QSet<QString>> {
 public:
  void markLeft(const QString& meetingId) {
    if (!isLeft(meetingId)) setState(state() + QSet{meetingId});
  }
  void allowRejoin(const QString& meetingId) {
    if (isLeft(meetingId)) setState(state() - QSet{meetingId});
  }
  bool isLeft(const QString& meetingId) const { return state().contains(meetingId); }

 protected:
  QSet<QString> build() override { return {}; }
};

extern const kit::NotifierProvider<RoomReentryGuard> roomReentryGuardProvider;

// Whether the open room may be left now is the room's own decision.
class RoomExitCoordinator : public std::enable_shared_from_this<RoomExitCoordinator> {
 public:
  using Handler = std::function<kit::Task<bool>()>;

  // Takes over from any other handler, until the returned handle ends or another takes over.
  kit::Subscription registerHandler(Handler handler) {
    const int mine = ++newest_;
    handler_ = std::move(handler);
    return kit::Subscription([self = weak_from_this(), mine] {
      const auto kept = self.lock();
      if (kept && kept->newest_ == mine) kept->handler_ = nullptr;
    });
  }

  kit::Task<bool> mayLeave() const {
    const Handler handler = handler_;
    if (!handler) co_return true;
    co_return co_await handler();
  }

 private:
  Handler handler_;
  int newest_ = 0;
};

extern const kit::Provider<std::shared_ptr<RoomExitCoordinator>> roomExitCoordinatorProvider;

// Where somebody was before the meeting, to return there.
extern const kit::Cell<std::optional<QString>> meetingOriginProvider;

// Set while a link from outside or a call asks its way: an open room takes the user there once he
// has left.
extern const kit::Cell<std::optional<QString>> wantedElsewhereProvider;

}  // namespace providers

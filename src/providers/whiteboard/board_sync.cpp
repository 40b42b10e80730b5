#include "providers/whiteboard/board_sync.h"

#include "kit/log.h"
#include "kit/state/basics.h"
#include "kit/worker.h"
#include "whiteboard/painter.h"

using namespace std::chrono_literals;

namespace providers {
namespace {

using whiteboard::WbBoard;

constexpr int unsavedAtMost = 30;
constexpr kit::Duration saveDelay = 10s;
constexpr kit::Duration saveForNewcomer = 1s;
constexpr kit::Duration saveAgain = 1s;
constexpr kit::Duration proofDelay = 2s;
constexpr kit::Duration firstPause = 5s;
constexpr kit::Duration quiet = 25s;  // by then everybody has saved

// A large board takes a while to write and to paint: not on the window's thread.
data::WhiteboardSnapshot snapshotOf(const WbBoard& board, const QString& title) {
  return {kit::toJsonBytes(board.toJson()), board.marks().size(), title,
          whiteboard::renderBoardPng(board.marks())};
}

// Whether the copy lacks something that had been done by then, and holds.
bool isBehind(const WbBoard& copy, const WbBoard& then, const WbBoard& now) {
  const auto lacks = [](const WbBoard& board) {
    return [&board](const whiteboard::MarkPtr& mark) { return !board.has(mark->op.id); };
  };
  const auto isDrawnOnly = [&](const auto& mark) { return lacks(copy)(mark) && !lacks(now)(mark); };
  const auto isErased = [&](const auto& mark) { return lacks(then)(mark) && lacks(now)(mark); };
  return std::ranges::any_of(then.marks(), isDrawnOnly) ||
         std::ranges::any_of(copy.marks(), isErased);
}

}  // namespace

BoardSync::BoardSync(const kit::Ref& ref, QString meetingId, std::function<void()> changed)
    : clock_(ref.read(kit::clockProvider)),
      random_(ref.read(kit::randomProvider)),
      client_(ref.read(core::apiClientProvider)),
      service_(ref.read(data::whiteboardRepositoryProvider)),
      meetingId_(std::move(meetingId)),
      changed_(std::move(changed)) {}

void BoardSync::open(const QString& boardUuid, Board board) {
  close();
  boardUuid_ = boardUuid;
  board_ = std::move(board);
  interrupted();
}

void BoardSync::close() {
  visits_.next();
  boardUuid_.clear();
  board_.reset();
  unsaved_ = 0;
  for (auto* timer : {&nextLook_, &proof_, &quiet_, &save_}) timer->cancel();
}

kit::Timer BoardSync::after(kit::Duration delay, Step step) {
  return clock_->after(delay, [weak = weak_from_this(), step = std::move(step)] {
    if (const auto self = weak.lock()) step(*self, self->visits_.current()).detach();
  });
}

// Everybody hears the same things at the same time, and should not call the service at once.
kit::Duration BoardSync::spread(kit::Duration delay) const {
  return delay + std::chrono::duration_cast<kit::Duration>(delay * random_->fraction());
}

// --- Looking ---

void BoardSync::interrupted() {
  if (boardUuid_.isEmpty()) return;
  interruptions_.next();
  keepLooking(visits_.current(), firstPause).detach();
}

// The others take a while to save what they drew meanwhile.
kit::Task<> BoardSync::keepLooking(Visit visit, kit::Duration pause) {
  const auto self = shared_from_this();
  co_await look(visit);
  if (!visit.current() || pause > 2 * quiet) co_return;
  nextLook_ = after(pause, [next = isRead() ? 2 * pause : pause](auto& sync, Visit visit) {
    return sync.keepLooking(visit, next);
  });
}

void BoardSync::drawnByOthers() {
  if (boardUuid_.isEmpty()) return;
  quiet_ =
      after(spread(quiet), [](auto& sync, Visit visit) { return sync.check(visit, sync.board_); });
}

kit::Task<> BoardSync::check(Visit visit, State state) {
  const auto self = shared_from_this();
  const auto copy = co_await look(visit);
  if (!visit.current() || !copy || !isBehind(*copy, *state, *board_)) co_return;
  unsaved_ = std::max(unsaved_, 1);
  saveAfter(spread(saveForNewcomer));
}

kit::Task<BoardSync::State> BoardSync::look(Visit visit) {
  const auto self = shared_from_this();
  if (boardUuid_.isEmpty()) co_return nullptr;
  const auto interruption = interruptions_.current();
  try {
    auto json = co_await service_->fetchLiveBoard(meetingId_, boardUuid_, chatToken_);
    const auto copy = co_await kit::inWorker([json = std::move(json)] {
      return std::make_shared<const WbBoard>(WbBoard::fromJson(json));
    });
    if (!visit.current()) co_return nullptr;
    read_ = interruption;
    if (board_->merge(*copy)) {
      changed_();
      drawnByOthers();
    }
    co_return copy;
  } catch (const core::ApiException& failure) {
    kit::logWarning(QStringLiteral("Whiteboard catch-up failed: ") + failure.message());
    // A service that refuses is there, and so is the line to it.
    if (!failure.statusCode) interruptions_.next();
    // A board that nobody has saved yet.
    if (failure.statusCode == 404 && visit.current()) {
      read_ = interruption;
      co_return std::make_shared<const WbBoard>();
    }
  } catch (const std::exception&) {
    kit::logWarning(QStringLiteral("Whiteboard catch-up failed: ") + kit::currentErrorText());
  }
  co_return nullptr;
}

// --- Saving ---

void BoardSync::drawnHere() {
  if (boardUuid_.isEmpty()) return;
  drawnByOthers();
  saveAfter(saveDelay);
  if (++unsaved_ % unsavedAtMost == 0) saveNew(visits_.current()).detach();
}

void BoardSync::somebodyCame() {
  if (unsaved_ > 0) saveAfter(spread(saveForNewcomer));
}

void BoardSync::saveAfter(kit::Duration delay) { save_ = after(delay, &BoardSync::saveNew); }

kit::Task<> BoardSync::saveNew(Visit visit) {
  const auto self = shared_from_this();
  if (unsaved_ > 0) co_await upload(visit, false);
}

kit::Task<bool> BoardSync::save(kit::Duration patience) {
  const auto self = shared_from_this();
  const auto visit = visits_.current();
  // What was drawn last is saved also when the program is being closed.
  const auto change = client_->changing();
  const auto end = clock_->monotonic() + patience;
  while (visit.current() && end - clock_->monotonic() > saveAgain) {
    try {
      // A call that nobody answers leaves half of the time to another one.
      const auto most = (end - clock_->monotonic()) / 2;
      if (co_await kit::withTimeout(*clock_, most, upload(visit, true))) co_return true;
    } catch (const kit::TimedOut&) {
      interruptions_.next();
    }
    co_await kit::sleep(*clock_, saveAgain);
  }
  co_return false;
}

kit::Task<bool> BoardSync::upload(Visit visit, bool always) {
  const auto self = shared_from_this();
  if (boardUuid_.isEmpty()) co_return false;
  const auto change = client_->changing();
  save_.cancel();
  const int taken = std::exchange(unsaved_, 0);
  const auto copy = co_await look(visit);
  if (!visit.current()) co_return false;
  if (copy && !always && !isBehind(*copy, *board_, *board_)) co_return true;
  const auto meeting = meetingId_, uuid = boardUuid_, token = chatToken_, title = title_;
  try {
    if (!isRead()) throw std::runtime_error("others may have drawn more");
    const auto sent = std::make_shared<const WbBoard>(*board_);
    const auto snapshot =
        co_await kit::inWorker([sent, title] { return snapshotOf(*sent, title); });
    co_await service_->uploadSnapshot(meeting, uuid, snapshot, token);
    // Somebody else may have saved at the same moment.
    if (visit.current())
      proof_ = after(spread(proofDelay),
                     [sent](auto& sync, Visit visit) { return sync.check(visit, sent); });
    co_return true;
  } catch (const std::exception&) {
    kit::logWarning(QStringLiteral("Whiteboard snapshot upload failed: ") +
                    kit::currentErrorText());
  }
  if (visit.current()) {
    unsaved_ += taken;
    if (unsaved_ > 0) saveAfter(saveDelay);
  }
  co_return false;
}

}  // namespace providers

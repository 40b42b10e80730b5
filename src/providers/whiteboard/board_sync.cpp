#include "providers/whiteboard/board_sync.h"

#include "kit/log.h"
#include "kit/state/basics.h"
#include "kit/worker.h"
#include "providers/whiteboard/kept_drawings.h"
#include "whiteboard/painter.h"

using namespace std::chrono_literals;

namespace providers {
namespace {

using whiteboard::WbBoard;

constexpr int unsavedAtMost = 30;
constexpr kit::Duration saveDelay = 10s;
constexpr kit::Duration saveForNewcomer = 1s;
constexpr kit::Duration saveAgain = 1s;
constexpr kit::Duration saveAgainLater = 1min;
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

// A refusal that waiting does not change.
bool isFinal(const core::ApiException& failure) {
  constexpr int statuses[] = {400, 403, 404, 410, 413};
  return failure.statusCode && std::ranges::count(statuses, *failure.statusCode) > 0;
}

}  // namespace

BoardSync::BoardSync(const kit::state::Reader& values, QString meetingId, QString boardUuid,
                     Board board, std::function<void()> changed)
    : clock_(values.read(kit::clockProvider)),
      random_(values.read(kit::randomProvider)),
      client_(values.read(core::apiClientProvider)),
      service_(values.read(data::whiteboardRepositoryProvider)),
      meetingId_(std::move(meetingId)),
      boardUuid_(std::move(boardUuid)),
      board_(std::move(board)),
      changed_(std::move(changed)) {}

// Off the screen, nothing begins by itself any more.
kit::Timer BoardSync::after(kit::Duration delay, Step step) {
  if (!changed_) return {};
  return clock_->after(delay, [weak = weak_from_this(), step = std::move(step)] {
    if (const auto self = weak.lock()) step(*self).detach();
  });
}

// Everybody hears the same things at the same time, and should not call the service at once.
kit::Duration BoardSync::spread(kit::Duration delay) const {
  return delay + std::chrono::duration_cast<kit::Duration>(delay * random_->fraction());
}

// --- Looking ---

void BoardSync::interrupted() {
  interruptions_.next();
  keepLooking(firstPause).detach();
}

// The others take a while to save what they drew meanwhile.
kit::Task<> BoardSync::keepLooking(kit::Duration pause) {
  const auto self = shared_from_this();
  co_await look();
  if (pause > 2 * quiet) co_return;
  // An outage ends at any moment, a refusal hardly.
  const auto next = isRead() || isRefused_ ? 2 * pause : pause;
  nextLook_ = after(pause, [next](auto& sync) { return sync.keepLooking(next); });
}

void BoardSync::drawnByOthers() {
  quiet_ = after(spread(quiet), [](auto& sync) { return sync.check(sync.board_); });
}

kit::Task<> BoardSync::check(State state) {
  const auto self = shared_from_this();
  const auto copy = co_await look();
  if (!copy) co_return;
  isUnproven_ = isBehind(*copy, *state, *board_);
  if (isUnproven_) saveAfter(spread(saveForNewcomer));
}

kit::Task<BoardSync::State> BoardSync::look() {
  const auto self = shared_from_this();
  const auto interruption = interruptions_.current();
  isRefused_ = false;
  try {
    auto json = co_await service_->fetchLiveBoard(meetingId_, boardUuid_, chatToken_);
    const auto copy = co_await kit::inWorker([json = std::move(json)] {
      return std::make_shared<const WbBoard>(WbBoard::fromJson(json));
    });
    read_ = interruption;
    // Nobody tells of a clear any more, once the board is off the screen.
    if (!changed_) board_->apply({.epoch = copy->epoch(), .what = whiteboard::WbClear()});
    if (board_->merge(*copy) && changed_) {
      changed_();
      drawnByOthers();
    }
    co_return copy;
  } catch (const core::ApiException& failure) {
    kit::logWarning(QStringLiteral("Whiteboard catch-up failed: ") + failure.message());
    // A service that refuses is there, and so is the line to it.
    if (!failure.statusCode) interruptions_.next();
    // A board that nobody has saved yet.
    if (failure.statusCode == 404) {
      read_ = interruption;
      co_return std::make_shared<const WbBoard>();
    }
    isRefused_ = isFinal(failure);
  } catch (const std::exception&) {
    kit::logWarning(QStringLiteral("Whiteboard catch-up failed: ") + kit::currentErrorText());
  }
  co_return nullptr;
}

// --- Saving ---

void BoardSync::drawnHere(const whiteboard::WbOp& op) {
  drawn_ += op;
  drawnByOthers();
  saveAfter(saveDelay);
  if (drawn_.size() % unsavedAtMost == 0) saveNew().detach();
}

void BoardSync::somebodyCame() {
  if (hasNews()) saveAfter(spread(saveForNewcomer));
}

void BoardSync::saveAfter(kit::Duration delay) { save_ = after(delay, &BoardSync::saveNew); }

kit::Task<> BoardSync::saveNew() {
  const auto self = shared_from_this();
  if (hasNews()) co_await upload(false);
}

kit::Task<bool> BoardSync::save(kit::Duration patience) {
  const auto self = shared_from_this();
  // What was drawn last is saved also when the program is being closed.
  const auto change = client_->changing();
  const auto end = clock_->monotonic() + patience;
  while (changed_ && end - clock_->monotonic() > saveAgain) {
    try {
      // A call that nobody answers leaves half of the time to another one.
      const auto most = (end - clock_->monotonic()) / 2;
      if (co_await kit::withTimeout(*clock_, most, upload(true))) co_return true;
    } catch (const kit::TimedOut&) {
      interruptions_.next();
    }
    co_await kit::sleep(*clock_, saveAgain);
  }
  co_return false;
}

kit::Task<bool> BoardSync::upload(bool always) {
  const auto self = shared_from_this();
  const auto change = client_->changing();
  save_.cancel();
  QSet<QString> saved;
  for (const auto& op : std::as_const(drawn_)) saved += op.id;
  auto sent = co_await look();
  const bool isThere = sent && !always && !isBehind(*sent, *board_, *board_);
  if (!isThere) sent = co_await write();
  if (!sent) {
    // What is refused for good waits for the next stroke.
    if (hasNews() && !isRefused_) saveAfter(saveDelay);
    co_return false;
  }
  drawn_.removeIf([&](const auto& op) { return saved.contains(op.id); });
  isUnproven_ = !isThere;
  if (!isThere) proof_ = after(spread(proofDelay), [sent](auto& sync) { return sync.check(sent); });
  co_return true;
}

kit::Task<BoardSync::State> BoardSync::write() {
  const auto self = shared_from_this();
  try {
    if (!isRead()) throw std::runtime_error("others may have drawn more");
    const auto sent = std::make_shared<const WbBoard>(*board_);
    const auto snapshot =
        co_await kit::inWorker([sent, title = title_] { return snapshotOf(*sent, title); });
    co_await service_->uploadSnapshot(meetingId_, boardUuid_, snapshot, chatToken_);
    co_return sent;
  } catch (const core::ApiException& failure) {
    isRefused_ = isFinal(failure);
    kit::logWarning(QStringLiteral("Whiteboard snapshot upload failed: ") + failure.message());
  } catch (const std::exception&) {
    kit::logWarning(QStringLiteral("Whiteboard snapshot upload failed: ") +
                    kit::currentErrorText());
  }
  co_return nullptr;
}

// --- Off the screen ---

void BoardSync::letGo(KeptDrawings& kept) {
  changed_ = nullptr;
  for (auto* timer : {&nextLook_, &proof_, &quiet_, &save_}) timer->cancel();
  if (hasNews())
    finish(kept.shared_from_this(), kept.keep({meetingId_, boardUuid_, title_, drawn_})).detach();
}

kit::Task<> BoardSync::finish(std::shared_ptr<KeptDrawings> kept, QString name) {
  const auto self = shared_from_this();
  // The program waits for what is not saved at all, when it is being closed.
  auto change = drawn_.isEmpty() ? nullptr : client_->changing();
  if (!change) co_await kit::sleep(*clock_, spread(proofDelay));
  auto pause = saveAgain;
  while (kept->has(name)) {
    const auto copy = co_await look();
    const bool isThere = copy && !isBehind(*copy, *board_, *board_);
    const bool isWritten = copy && !isThere && co_await write();
    if (isThere || isRefused_) {
      kept->forget(name);
      break;
    }
    if (isWritten) change.reset();
    co_await kit::sleep(*clock_, spread(isWritten ? proofDelay : pause));
    pause = std::min(2 * pause, saveAgainLater);
  }
  kept->leave(name);
}

}  // namespace providers

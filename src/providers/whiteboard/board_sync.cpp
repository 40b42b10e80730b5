#include "providers/whiteboard/board_sync.h"

#include "kit/log.h"
#include "kit/state/basics.h"
#include "kit/worker.h"
#include "whiteboard/painter.h"

using namespace std::chrono_literals;

namespace providers {
namespace {

constexpr int unsavedAtMost = 30;
constexpr kit::Duration saveDelay = 10s;
constexpr kit::Duration saveForNewcomer = 1s;
constexpr kit::Duration secondLookDelay = 5s;
constexpr kit::Duration proofDelay = 2s;
constexpr kit::Duration quiet = 25s;  // by then everybody has saved
// What others have saved is taken over when it comes this fast.
constexpr kit::Duration readingPatience = 3s;
constexpr kit::Duration saveAgain = 1s;

// A large board takes a while to write and to paint: not on the window's thread.
data::WhiteboardSnapshot snapshotOf(const whiteboard::WbBoard& board, const QString& title) {
  return {kit::toJsonBytes(board.toJson()), board.marks().size(), title,
          whiteboard::renderBoardPng(board.marks())};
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
  catchUp();
}

void BoardSync::close() {
  visits_.next();
  boardUuid_.clear();
  board_.reset();
  unsaved_ = 0;
  for (auto* timer : {&secondLook_, &quietLook_, &save_}) timer->cancel();
}

kit::Timer BoardSync::after(kit::Duration delay, void (BoardSync::*call)()) {
  return clock_->after(delay, [weak = weak_from_this(), call] {
    if (const auto self = weak.lock()) (self.get()->*call)();
  });
}

// Everybody hears the same things at the same time, and should not call the service at once.
kit::Duration BoardSync::spread(kit::Duration delay) const {
  return delay + std::chrono::duration_cast<kit::Duration>(delay * random_->fraction());
}

// --- Looking ---

void BoardSync::catchUp() {
  if (boardUuid_.isEmpty()) return;
  secondLook_ = after(secondLookDelay, &BoardSync::lookNow);
  drawnByOthers();
  lookNow();
}

void BoardSync::drawnByOthers() { quietLook_ = after(spread(quiet), &BoardSync::lookQuietly); }

void BoardSync::lookNow() { look(visits_.current()).detach(); }
void BoardSync::lookQuietly() { lookInQuiet(visits_.current()).detach(); }

// What is still missing in the service's copy got lost there.
kit::Task<> BoardSync::lookInQuiet(Visit visit) {
  const auto self = shared_from_this();
  const auto isWhole = co_await look(visit);
  if (!visit.current() || isWhole.value_or(true)) co_return;
  unsaved_ = std::max(unsaved_, 1);
  save_ = after(spread(saveForNewcomer), &BoardSync::saveNow);
}

kit::Task<std::optional<bool>> BoardSync::look(Visit visit) {
  const auto self = shared_from_this();
  if (boardUuid_.isEmpty()) co_return std::nullopt;
  try {
    auto json = co_await service_->fetchLiveBoard(meetingId_, boardUuid_, chatToken_);
    const auto saved = co_await kit::inWorker(
        [json = std::move(json)] { return whiteboard::WbBoard::fromJson(json); });
    if (!visit.current()) co_return std::nullopt;
    if (board_->merge(saved)) {
      changed_();
      drawnByOthers();
    }
    co_return board_->hasMarksOf(saved);
  } catch (const std::exception&) {
    kit::logWarning(QStringLiteral("Whiteboard catch-up failed: ") + kit::currentErrorText());
    if (visit.current()) secondLook_ = after(secondLookDelay, &BoardSync::lookNow);
  }
  co_return std::nullopt;
}

// --- Saving ---

void BoardSync::drawnHere() {
  if (boardUuid_.isEmpty()) return;
  drawnByOthers();
  ++unsaved_;
  if (unsaved_ < unsavedAtMost)
    save_ = after(saveDelay, &BoardSync::saveNow);
  else
    saveNow();
}

void BoardSync::somebodyCame() {
  if (unsaved_ > 0) save_ = after(spread(saveForNewcomer), &BoardSync::saveNow);
}

void BoardSync::saveNow() {
  if (unsaved_ > 0) saveChanges(false).detach();
}

void BoardSync::saveLast() {
  if (unsaved_ > 0) saveChanges(true).detach();
}

kit::Task<> BoardSync::save(kit::Duration patience) {
  const auto self = shared_from_this();
  const auto visit = visits_.current();
  const auto end = clock_->monotonic() + patience;
  try {
    while (visit.current() &&
           !co_await kit::withTimeout(*clock_, end - clock_->monotonic(), saveChanges(true)))
      co_await kit::sleep(*clock_, saveAgain);
  } catch (const kit::TimedOut&) {
    // What was saved before is there.
  }
}

kit::Task<bool> BoardSync::saveChanges(bool always) {
  const auto self = shared_from_this();
  const auto visit = visits_.current();
  if (const auto running = saving_; running && always) co_await *running;
  if (!visit.current() || boardUuid_.isEmpty() || saving_) co_return false;
  // What was drawn last is saved also when the program is being closed.
  const auto change = client_->changing();
  save_.cancel();
  saving_.emplace();
  const bool isSaved = co_await upload(visit, always);
  const auto ended = *std::exchange(saving_, std::nullopt);
  if (visit.current() && unsaved_ > 0) save_ = after(saveDelay, &BoardSync::saveNow);
  ended.complete();
  co_return isSaved;
}

// Whether the service has everything that was here at the beginning.
kit::Task<bool> BoardSync::upload(Visit visit, bool always) {
  std::optional<bool> isWhole;
  try {
    isWhole = co_await kit::withTimeout(*clock_, readingPatience, look(visit));
  } catch (const kit::TimedOut&) {
    // Saving does not depend on it.
  }
  if (!visit.current()) co_return false;
  const int taken = std::exchange(unsaved_, 0);
  if (isWhole.value_or(false) && !always) co_return true;
  const auto meeting = meetingId_, uuid = boardUuid_, token = chatToken_, title = title_;
  try {
    const auto snapshot =
        co_await kit::inWorker([board = *board_, title] { return snapshotOf(board, title); });
    co_await service_->uploadSnapshot(meeting, uuid, snapshot, token);
    // Somebody else may have saved at the same moment.
    if (visit.current()) secondLook_ = after(spread(proofDelay), &BoardSync::lookQuietly);
    co_return true;
  } catch (const std::exception&) {
    kit::logWarning(QStringLiteral("Whiteboard snapshot upload failed: ") +
                    kit::currentErrorText());
    if (visit.current()) unsaved_ += taken;
  }
  co_return false;
}

}  // namespace providers

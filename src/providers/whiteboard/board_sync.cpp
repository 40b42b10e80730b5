#include "providers/whiteboard/board_sync.h"

#include <QtConcurrent>

#include "kit/log.h"
#include "kit/state/basics.h"
#include "whiteboard/painter.h"

using namespace std::chrono_literals;

namespace providers {
namespace {

constexpr int unsavedAtMost = 30;
constexpr kit::Duration saveDelay = 10s;
constexpr kit::Duration saveForNewcomer = 1s;
constexpr kit::Duration secondLookDelay = 4s;
// Later than the others save; spread, since everybody waits for the same quiet.
constexpr kit::Duration quiet = 15s, quietSpread = 10s;

// A large board takes a while to write and to paint: not on the window's thread.
data::WhiteboardSnapshot snapshotOf(const whiteboard::WbBoard& board, const QString& title) {
  return {kit::toJsonBytes(board.toJson()), board.marks().size(), title,
          whiteboard::renderBoardPng(board.marks())};
}

}  // namespace

BoardSync::BoardSync(const kit::Ref& ref, QString meetingId, Found found)
    : clock_(ref.read(kit::clockProvider)),
      random_(ref.read(kit::randomProvider)),
      service_(ref.read(data::whiteboardRemoteDatasourceProvider)),
      meetingId_(std::move(meetingId)),
      found_(std::move(found)) {}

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
  isCaughtUp_ = false;
  unsaved_ = 0;
  for (auto* timer : {&secondLook_, &quietLook_, &save_}) timer->cancel();
}

std::function<void()> BoardSync::later(void (BoardSync::*call)()) {
  return [weak = weak_from_this(), call] {
    if (const auto self = weak.lock()) (self.get()->*call)();
  };
}

void BoardSync::catchUp() {
  if (boardUuid_.isEmpty()) return;
  isCaughtUp_ = false;
  secondLook_ = clock_->after(secondLookDelay, later(&BoardSync::lookNow));
  lookNow();
}

void BoardSync::lookNow() {
  if (!boardUuid_.isEmpty()) look(visits_.current()).detach();
}

kit::Task<> BoardSync::look(Visit visit) {
  const auto self = shared_from_this();
  try {
    const auto json = co_await service_->fetchLiveBoard(meetingId_, boardUuid_, chatToken_);
    const auto saved = co_await kit::arrival(QtConcurrent::run(whiteboard::WbBoard::fromJson, json));
    if (!visit.current()) co_return;
    found_(saved.value());
    isCaughtUp_ = true;
  } catch (const std::exception&) {
    if (!visit.current()) co_return;
    kit::logWarning(QStringLiteral("Whiteboard catch-up failed: ") + kit::currentErrorText());
    secondLook_ = clock_->after(secondLookDelay, later(&BoardSync::lookNow));
    co_return;
  }
  if (unsaved_ > 0) saveSoon(saveDelay);
}

void BoardSync::drawnByOthers() {
  const auto spread = std::chrono::duration_cast<kit::Duration>(quietSpread * random_->fraction());
  quietLook_ = clock_->after(quiet + spread, later(&BoardSync::lookNow));
}

void BoardSync::drawnHere() {
  if (boardUuid_.isEmpty()) return;
  drawnByOthers();
  ++unsaved_;
  if (unsaved_ < unsavedAtMost)
    saveSoon(saveDelay);
  else
    saveNow();
}

void BoardSync::somebodyCame() {
  if (unsaved_ > 0) saveSoon(saveForNewcomer);
}

void BoardSync::saveSoon(kit::Duration delay) {
  save_ = clock_->after(delay, later(&BoardSync::saveNow));
}

void BoardSync::saveNow() { saveChanges(false).detach(); }

kit::Task<> BoardSync::save() { return saveChanges(true); }

kit::Task<> BoardSync::saveChanges(bool always) {
  const auto self = shared_from_this();
  const auto visit = visits_.current();
  save_.cancel();
  if (always) {
    if (const auto running = upload_) co_await *running;
    if (visit.current() && !isCaughtUp_) co_await look(visit);
  }
  if (!visit.current() || boardUuid_.isEmpty() || upload_ || !isCaughtUp_) co_return;
  if (unsaved_ == 0 && !always) co_return;
  upload_.emplace();
  co_await upload(visit);
  const auto ended = *std::exchange(upload_, std::nullopt);
  ended.complete();
}

kit::Task<> BoardSync::upload(Visit visit) {
  const int taken = std::exchange(unsaved_, 0);
  const auto meeting = meetingId_, uuid = boardUuid_, token = chatToken_;
  const auto title = title_;
  try {
    const auto snapshot = co_await kit::arrival(QtConcurrent::run(snapshotOf, *board_, title));
    co_await service_->uploadSnapshot(meeting, uuid, snapshot.value(), token);
    if (visit.current() && unsaved_ > 0) saveSoon(saveDelay);
  } catch (const std::exception&) {
    kit::logWarning(QStringLiteral("Whiteboard snapshot upload failed: ") +
                    kit::currentErrorText());
    if (!visit.current()) co_return;
    unsaved_ += taken;
    saveSoon(saveDelay);
  }
}

}  // namespace providers

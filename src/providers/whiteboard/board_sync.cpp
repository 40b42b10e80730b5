#include "providers/whiteboard/board_sync.h"

#include "kit/log.h"
#include "kit/state/basics.h"
#include "providers/whiteboard/kept_drawings.h"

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

const QString uploadFailed = QStringLiteral("Whiteboard snapshot upload failed: ");

}  // namespace

BoardSync::BoardSync(const kit::state::Reader& values, QString meetingId, QString boardUuid,
                     Board board, std::function<void()> changed)
    : clock_(values.read(kit::clockProvider)),
      random_(values.read(kit::randomProvider)),
      client_(values.read(core::apiClientProvider)),
      saved_{.service = values.read(data::whiteboardRepositoryProvider),
             .meetingId = std::move(meetingId),
             .uuid = std::move(boardUuid)},
      board_(std::move(board)),
      changed_(std::move(changed)) {}

// Everybody hears the same things at the same time, and should not call the service at once.
kit::Duration BoardSync::spread(kit::Duration delay) const {
  return delay + std::chrono::duration_cast<kit::Duration>(delay * random_->fraction());
}

void BoardSync::failed(const QString& what, const std::exception& why) {
  kit::logWarning(what + kit::currentErrorText());
  const auto* const call = dynamic_cast<const core::ApiException*>(&why);
  // A service that refuses is there, and so is the line to it.
  if (call && !call->statusCode) interruptions_.next();
  if (!isFinal(why)) drawnByOthers();
}

// --- Looking ---

void BoardSync::interrupted() {
  cutOff();
  keepLooking(firstPause).detach();
}

// The others take a while to save what they drew meanwhile.
kit::Task<> BoardSync::keepLooking(kit::Duration pause) {
  const auto self = shared_from_this();
  co_await look();
  if (pause > 2 * quiet) co_return;
  nextLook_ = clock_->after(pause, [weak = weak_from_this(), pause] {
    if (const auto sync = weak.lock()) sync->keepLooking(2 * pause).detach();
  });
}

void BoardSync::drawnByOthers() { quiet_ = uploadAfter(spread(quiet)); }

kit::Task<SavedBoard::Content> BoardSync::look() {
  const auto self = shared_from_this();
  const auto interruption = interruptions_.current();
  try {
    auto copy = co_await saved_.read(true);
    if (!changed_) co_return nullptr;
    if (!copy) copy = std::make_shared<const WbBoard>();  // nobody has saved this open board yet
    // A later call may have been answered before.
    if (!isRead()) read_ = interruption;
    hasAll_ |= isRead();
    copy_ = copy;
    isSaved(*copy);
    // A clear that was only announced so far is proved by a copy that has it.
    const bool isAnnounced = copy->epoch() <= board_->newestEpoch();
    if (isAnnounced ? board_->follow(*copy) : board_->merge(*copy)) {
      changed_();
      drawnByOthers();
    }
    co_return copy;
  } catch (const std::exception& failure) {
    failed(QStringLiteral("Whiteboard catch-up failed: "), failure);
  }
  co_return nullptr;
}

void BoardSync::isSaved(WbBoard there) {
  drawn_.removeIf([&](const auto& op) { return !there.apply(op); });
  if (drawn_.isEmpty()) kept_.clear();
}

// --- Saving ---

void BoardSync::drawnHere(const QList<whiteboard::WbOp>& ops) {
  const auto before = drawn_.size() / unsavedAtMost;
  drawn_ += ops;
  drawnByOthers();
  save_ = uploadAfter(saveDelay);
  if (drawn_.size() / unsavedAtMost > before) tryUpload().detach();
}

void BoardSync::somebodyCame() {
  if (!drawn_.isEmpty()) save_ = uploadAfter(spread(saveForNewcomer));
}

kit::Timer BoardSync::uploadAfter(kit::Duration delay) {
  return clock_->after(delay, [weak = weak_from_this()] {
    if (const auto sync = weak.lock()) sync->tryUpload().detach();
  });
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
    } catch (const std::exception& failure) {
      failed(uploadFailed, failure);
      if (isFinal(failure)) co_return false;
    }
    co_await kit::sleep(*clock_, saveAgain);
  }
  co_return false;
}

kit::Task<> BoardSync::tryUpload() {
  const auto self = shared_from_this();
  try {
    co_await upload();
  } catch (const std::exception& failure) {
    failed(uploadFailed, failure);
  }
}

kit::Task<bool> BoardSync::upload(bool always) {
  const auto self = shared_from_this();
  const auto change = client_->changing();
  save_.cancel();
  const auto copy = co_await look();
  // Others may have drawn more.
  if (!changed_ || !isRead()) co_return false;
  const auto sent = std::make_shared<const WbBoard>(*board_);
  if (!always && copy && copy->isLike(*sent)) {
    isSaved(*sent);
    co_return true;
  }
  co_await saved_.write(sent);
  copy_ = sent;
  proof_ = clock_->after(spread(proofDelay), [weak = weak_from_this(), copy, sent] {
    if (const auto sync = weak.lock()) sync->prove(copy, sent).detach();
  });
  co_return true;
}

// Somebody else may have saved at the same moment. A copy that is as before only shows it later.
kit::Task<> BoardSync::prove(SavedBoard::Content before, SavedBoard::Content sent) {
  const auto self = shared_from_this();
  const auto copy = co_await look();
  if (!copy) co_return;
  if (before && copy->isLike(*before)) co_return isSaved(*sent);
  if (WbBoard(*copy).follow(*sent)) co_await tryUpload();
}

// --- Off the screen ---

void BoardSync::letGo(KeptDrawings& kept, bool hasLed, bool othersHaveAll) {
  changed_ = nullptr;
  const auto before = std::exchange(kept_, {});  // until the rest is kept instead
  const bool answersForAll = hasLed && hasAll_;
  if (drawn_.isEmpty() && (!answersForAll || copy_->isLike(*board_))) return;
  const auto own = std::make_shared<const WbBoard>(board_->epoch(), drawn_);
  const bool hasCopy = copy_ && !copy_->marks().isEmpty();
  // Where nobody else drew, hardly anybody else saves.
  const bool isAlone = isRead() && own->isLike(*board_);
  const KeptDrawings::Drawing drawing{
      .board = saved_,
      .marks = hasCopy ? own : board_,
      .hasCopy = hasCopy,
      .dueFrom = clock_->now() + (isAlone ? 0s : KeptDrawings::listedWithin),
      .isSafe = othersHaveAll || drawn_.isEmpty(),
      .stillSaving = weak_from_this()};
  auto now = drawing;
  if (answersForAll) now.marks = board_;
  // Whom the service did not answer may have been cut off from the others, too: their copy may be
  // richer than his screen.
  if (answersForAll && isRead()) {
    now.hasCopy = false;
    now.dueFrom = clock_->now();
    now.looks = 0;
  }
  kept.add(drawing, std::move(now));
}

}  // namespace providers

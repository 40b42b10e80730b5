// Keeps the service's copy of one board and the one on screen in step: fetches what was missed, and
// saves what is new.
//
// Saving replaces the whole copy. So nothing is saved before that was read since the connection was
// last interrupted. Everybody answers for what he drew until the copy shows it, and what others
// have overwritten nevertheless is saved again, once it is quiet.
#pragma once

#include "kit/state/container.h"
#include "kit/tasks.h"
#include "providers/whiteboard/saved_board.h"

namespace providers {

class KeptDrawings;

class BoardSync : public std::enable_shared_from_this<BoardSync> {
 public:
  using Board = std::shared_ptr<whiteboard::WbBoard>;

  // `changed` is told when the board got something from the service.
  BoardSync(const kit::state::Reader& values, QString meetingId, QString boardUuid, Board board,
            std::function<void()> changed);

  void setTitle(const QString& title) { saved_.title = title; }
  void setChatToken(const QString& token) { saved_.chatToken = token; }

  // What others draw does not come any more.
  void cutOff() {
    interruptions_.next();
    hasAll_ = false;
  }
  // What others drew may not have come. Looks now, and again when they had time to save.
  void interrupted();

  void drawnHere(const QList<whiteboard::WbOp>& ops);
  // What was drawn here is also kept elsewhere, until it is saved.
  void alsoKept(kit::Subscription kept) { kept_.push_back(std::move(kept)); }
  void drawnByOthers();  // looks again, once it is quiet
  // Somebody came or came back, and fetches the board soon.
  void somebodyCame();

  // Saves in any case, trying again until this time is over. Whether the service has everything.
  kit::Task<bool> save(kit::Duration patience);

  // The board is on the screen no more. Everybody answers for what he drew, which the others may
  // have got; who led the meeting and was connected, for all that was on it.
  void letGo(KeptDrawings& kept, bool hasLed, bool othersHaveAll);

 private:
  // Takes over what is saved, and gives it; none when it cannot be read.
  kit::Task<SavedBoard::Content> look();
  kit::Task<> keepLooking(kit::Duration pause);
  // Saves when the service lacks something, or always. False when it may have more than is here.
  kit::Task<bool> upload(bool always = false);
  kit::Task<> tryUpload();
  // Saves again when something of what was sent has got lost at the service.
  kit::Task<> prove(SavedBoard::Content before, SavedBoard::Content sent);
  kit::Timer uploadAfter(kit::Duration delay);
  // The service has all of this.
  void isSaved(whiteboard::WbBoard there);
  // For a catch block. What waiting may change is tried again.
  void failed(const QString& what, const std::exception& why);

  kit::Duration spread(kit::Duration delay) const;
  bool isRead() const { return read_ && read_->current(); }

  std::shared_ptr<kit::Clock> clock_;
  std::shared_ptr<kit::Random> random_;
  std::shared_ptr<core::ApiClient> client_;
  SavedBoard saved_;
  const Board board_;
  std::function<void()> changed_;  // none once the board is off the screen

  kit::Generation interruptions_;
  std::optional<kit::Generation::Token> read_;  // after which interruption the copy was last read
  bool hasAll_ = false;                         // that others drew, whatever the service answers
  SavedBoard::Content copy_;                    // as it was last read or written
  QList<whiteboard::WbOp> drawn_;               // here, and the copy has not shown it yet
  std::vector<kit::Subscription> kept_;         // as long as there are such
  kit::Timer nextLook_, quiet_, save_, proof_;
};

}  // namespace providers

// Keeps the service's copy of one board and the one on screen in step: fetches what was missed, and
// saves what is new.
//
// Saving replaces the whole copy. So nothing is saved before that was read since the connection was
// last interrupted, and what others have overwritten nevertheless is saved again.
#pragma once

#include "core/network/api_client.h"
#include "data/repositories/whiteboard_repository.h"
#include "kit/state/container.h"
#include "kit/tasks.h"
#include "whiteboard/board.h"

namespace providers {

class KeptDrawings;

class BoardSync : public std::enable_shared_from_this<BoardSync> {
 public:
  using Board = std::shared_ptr<whiteboard::WbBoard>;

  // `changed` is told when the board got something from the service.
  BoardSync(const kit::state::Reader& values, QString meetingId, QString boardUuid, Board board,
            std::function<void()> changed = {});

  void setTitle(const QString& title) { title_ = title; }
  void setChatToken(const QString& token) { chatToken_ = token; }

  // What others drew may not have come. Looks now, and again when they had time to save.
  void interrupted();

  void drawnHere(const whiteboard::WbOp& op);
  void drawnByOthers();  // looks again, once it is quiet
  // Somebody came or came back, and fetches the board soon.
  void somebodyCame();

  // Saves in any case, trying again until this time is over. Whether the service has everything.
  kit::Task<bool> save(kit::Duration patience);

  // The board is on the screen no more. What was drawn here is saved however long that takes.
  void letGo(KeptDrawings& kept);
  // Reads, merges and writes until the service's copy proves that it has everything, or somebody
  // else uses the program. Until then it is kept under this name.
  kit::Task<> finish(std::shared_ptr<KeptDrawings> kept, QString name);

 private:
  using State = std::shared_ptr<const whiteboard::WbBoard>;

  // Takes over what is saved, and gives it; none when it cannot be read.
  kit::Task<State> look();
  kit::Task<> keepLooking(kit::Duration pause);
  // Saves again when something of this state of the board has got lost at the service.
  kit::Task<> check(State state);
  kit::Task<State> write();  // gives what the service has now; none when that failed
  // Whether the service has everything that was here at the beginning.
  kit::Task<bool> upload(bool always);
  kit::Task<> saveNew();  // if there is anything

  using Step = std::function<kit::Task<>(BoardSync&)>;
  kit::Timer after(kit::Duration delay, Step step);
  void saveAfter(kit::Duration delay);
  kit::Duration spread(kit::Duration delay) const;
  bool isRead() const { return read_ && read_->current(); }
  bool hasNews() const { return isUnproven_ || !drawn_.isEmpty(); }

  std::shared_ptr<kit::Clock> clock_;
  std::shared_ptr<kit::Random> random_;
  std::shared_ptr<core::ApiClient> client_;
  std::shared_ptr<data::WhiteboardRepository> service_;
  const QString meetingId_, boardUuid_;
  const Board board_;
  std::function<void()> changed_;

  QString title_, chatToken_;
  kit::Generation interruptions_;
  std::optional<kit::Generation::Token> read_;  // after which interruption the copy was last read
  QList<whiteboard::WbOp> drawn_;               // here, and not saved yet
  bool isUnproven_ = false;                     // somebody else may have saved at the same moment
  bool isRefused_ = false;                      // for good
  kit::Timer nextLook_, proof_, quiet_, save_;
};

}  // namespace providers

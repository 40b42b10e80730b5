// Keeps the service's copy of a board and the one on screen in step: fetches what was missed, and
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

class BoardSync : public std::enable_shared_from_this<BoardSync> {
 public:
  using Board = std::shared_ptr<whiteboard::WbBoard>;

  // `changed` is told when the board got something from the service.
  BoardSync(const kit::Ref& ref, QString meetingId, std::function<void()> changed);

  void open(const QString& boardUuid, Board board);
  void close();  // without saving
  void setTitle(const QString& title) { title_ = title; }
  void setChatToken(const QString& token) { chatToken_ = token; }

  // What others drew may not have come. Looks now, and again when they had time to save.
  void interrupted();

  void drawnHere();      // one more operation to save
  void drawnByOthers();  // looks again, once it is quiet
  // Somebody came or came back, and fetches the board soon.
  void somebodyCame();

  bool hasUnsaved() const { return unsaved_ > 0; }
  // Saves in any case, trying again until this time is over. Whether the service has everything.
  kit::Task<bool> save(kit::Duration patience);

 private:
  using Visit = kit::Generation::Token;
  using State = std::shared_ptr<const whiteboard::WbBoard>;

  // Takes over what is saved, and gives it; none when it cannot be read.
  kit::Task<State> look(Visit visit);
  kit::Task<> keepLooking(Visit visit, kit::Duration pause);
  // Saves again when something of this state of the board has got lost at the service.
  kit::Task<> check(Visit visit, State state);
  // Whether the service has everything that was here at the beginning.
  kit::Task<bool> upload(Visit visit, bool always);
  kit::Task<> saveNew(Visit visit);  // if there is anything

  using Step = std::function<kit::Task<>(BoardSync&, Visit)>;
  kit::Timer after(kit::Duration delay, Step step);
  void saveAfter(kit::Duration delay);
  kit::Duration spread(kit::Duration delay) const;
  bool isRead() const { return read_ && read_->current(); }

  std::shared_ptr<kit::Clock> clock_;
  std::shared_ptr<kit::Random> random_;
  std::shared_ptr<core::ApiClient> client_;
  std::shared_ptr<data::WhiteboardRepository> service_;
  const QString meetingId_;
  const std::function<void()> changed_;

  QString boardUuid_, title_, chatToken_;
  Board board_;
  kit::Generation visits_, interruptions_;
  std::optional<kit::Generation::Token> read_;  // after which interruption the copy was last read
  int unsaved_ = 0;
  kit::Timer nextLook_, proof_, quiet_, save_;
};

}  // namespace providers

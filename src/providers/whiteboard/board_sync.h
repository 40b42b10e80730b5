// Keeps the service's copy of a board and the one on screen in step: fetches what was missed, and
// saves what is new. Whoever saves first takes over what others have saved, so that nothing of it
// is lost.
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

  // Something may have been missed: looks now, and once more when the others had time to save.
  void catchUp();

  void drawnHere();      // one more operation to save
  void drawnByOthers();  // looks again, once it is quiet
  // Somebody came or came back, and fetches the board soon.
  void somebodyCame();

  void saveLast();  // what is not saved yet, before all this ends
  // Saves in any case. Ends when everything drawn so far is saved, or after this time.
  kit::Task<> save(kit::Duration patience);

 private:
  using Visit = kit::Generation::Token;

  // Takes over what is saved. Whether that was all there is here; none when it failed.
  kit::Task<std::optional<bool>> look(Visit visit);
  kit::Task<> lookInQuiet(Visit visit);
  kit::Task<bool> saveChanges(bool always);
  kit::Task<bool> upload(Visit visit, bool always);

  kit::Timer after(kit::Duration delay, void (BoardSync::*call)());
  kit::Duration spread(kit::Duration delay) const;
  void lookNow();
  void lookQuietly();
  void saveNow();

  std::shared_ptr<kit::Clock> clock_;
  std::shared_ptr<kit::Random> random_;
  std::shared_ptr<core::ApiClient> client_;
  std::shared_ptr<data::WhiteboardRepository> service_;
  const QString meetingId_;
  const std::function<void()> changed_;

  QString boardUuid_, title_, chatToken_;
  Board board_;
  kit::Generation visits_;
  int unsaved_ = 0;
  std::optional<kit::Completer<>> saving_;
  kit::Timer secondLook_, quietLook_, save_;
};

}  // namespace providers

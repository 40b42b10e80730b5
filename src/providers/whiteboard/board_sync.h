// Keeps the service's copy of a board and the one on screen in step: fetches what was missed, and
// saves what was drawn here. Nothing is saved before everything saved so far was seen.
#pragma once

#include "data/datasources/whiteboard_remote_datasource.h"
#include "kit/state/container.h"
#include "kit/tasks.h"
#include "whiteboard/board.h"

namespace providers {

class BoardSync : public std::enable_shared_from_this<BoardSync> {
 public:
  using Board = std::shared_ptr<const whiteboard::WbBoard>;
  using Found = std::function<void(const whiteboard::WbBoard&)>;

  // `found` takes over what the service has.
  BoardSync(const kit::Ref& ref, QString meetingId, Found found);

  void open(const QString& boardUuid, Board board);
  void close();  // without saving
  void setTitle(const QString& title) { title_ = title; }
  void setChatToken(const QString& token) { chatToken_ = token; }

  // Something may have been missed: looks now, and once more when the others had time to save.
  void catchUp();
  // The connection is lost: others may draw and save what is not seen here.
  void lostTouch() { isCaughtUp_ = false; }

  void drawnHere();      // one more operation to save
  void drawnByOthers();  // looks again, once it is quiet
  // Somebody came or came back, and fetches the board soon.
  void somebodyCame();

  void saveNow();  // what is not saved yet
  // Saves in any case. Ends when everything drawn so far is saved, or cannot be.
  kit::Task<> save();

 private:
  using Visit = kit::Generation::Token;

  kit::Task<> look(Visit visit);
  void saveSoon(kit::Duration delay);
  kit::Task<> saveChanges(bool always);
  kit::Task<> upload(Visit visit);
  std::function<void()> later(void (BoardSync::*call)());
  void lookNow();

  std::shared_ptr<kit::Clock> clock_;
  std::shared_ptr<kit::Random> random_;
  std::shared_ptr<data::WhiteboardRemoteDatasource> service_;
  const QString meetingId_;
  const Found found_;

  QString boardUuid_, title_, chatToken_;
  Board board_;
  kit::Generation visits_;
  bool isCaughtUp_ = false;
  int unsaved_ = 0;
  std::optional<kit::Completer<>> upload_;
  kit::Timer secondLook_, quietLook_, save_;
};

}  // namespace providers

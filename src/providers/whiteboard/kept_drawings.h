// What was on boards that are on the screen no more, until the service's copy shows it. It is added
// to what others have saved. What was drawn here outlives the program, whose next run goes on.
#pragma once

#include <QSet>

#include "kit/state/basics.h"
#include "kit/state/container.h"
#include "kit/state/news.h"
#include "providers/whiteboard/saved_board.h"
#include "storage/storage_service.h"

namespace providers {

class KeptDrawings : public std::enable_shared_from_this<KeptDrawings> {
 public:
  struct Drawing {
    SavedBoard board;
    SavedBoard::Content marks;
    bool isWhole = false;  // nothing else was on the screen: they may be all that is saved
    int looks = 4;         // for what others have saved nevertheless, which may be listed late
    bool isSafe = false;   // others have them, who save them as well, or the service has taken them
    kit::Instant since{};  // when the board went from the screen
    std::weak_ptr<const void> stillSaving;  // what may yet write over the copy
    SavedBoard::Content replaced;           // the copy, by the last writing
    int writesUnseen = 0;                   // after which the copy was as before
  };

  explicit KeptDrawings(kit::Ref ref);
  // Saves what is kept for whoever uses the program, now and whenever that changes.
  void start();

  // What was drawn here. With the whole screen, this run saves all of it, and at once.
  void add(Drawing drawing, SavedBoard::Content screen);

 private:
  void resume();
  kit::Task<> save(QString name, Drawing drawing);
  // Adds it to what others have saved, unless it is there. Whether the copy shows that.
  kit::Task<bool> bring(Drawing& drawing);
  // Whether it is still to be saved, and belongs to the person who uses the program now.
  bool has(const QString& name) const { return all().contains(name.toStdString()); }
  void forget(const QString& name);
  kit::Json all() const;
  void store(const kit::Json& drawings) const;

  kit::Ref ref_;
  std::shared_ptr<services::StorageService> storage_;
  std::shared_ptr<kit::Clock> clock_;
  std::shared_ptr<kit::Random> random_;
  std::shared_ptr<core::ApiClient> client_;
  QSet<QString> inWork_;
};

extern const kit::Provider<std::shared_ptr<KeptDrawings>> keptDrawingsProvider;
// Something that was drawn here could not be saved, and is lost.
extern const kit::Cell<kit::News<>> drawingLostProvider;

}  // namespace providers

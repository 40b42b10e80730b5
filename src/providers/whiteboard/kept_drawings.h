// What was on boards that are on the screen no more, until the service's copy shows it.
//
// Everybody adds what he drew to that copy; who led the meeting and was connected, all that was on
// the board. Where nobody has saved yet, everybody who drew keeps all that he saw: when no copy is
// listed, a host begins one at once, and the others after a while. A copy that was seen once is
// only listed late. Everybody reads before he writes, and looks again after it, so a copy never
// gets poorer.
//
// What is kept outlives the program, whose next run goes on.
#pragma once

#include <QHash>

#include "kit/state/basics.h"
#include "kit/state/container.h"
#include "kit/state/news.h"
#include "providers/whiteboard/saved_board.h"
#include "storage/storage_service.h"

namespace providers {

class KeptDrawings : public std::enable_shared_from_this<KeptDrawings> {
 public:
  // What others save is listed by then, as far as one can know.
  static constexpr std::chrono::minutes listedWithin{15};

  struct Drawing {
    SavedBoard board;
    SavedBoard::Content marks;
    bool hasCopy = false;    // one was seen, and is waited for
    kit::Instant dueFrom{};  // when no copy is listed then, there is none
    int looks = 4;  // at least before that: the service may list late what was closed just now
    bool isSafe = false;  // others have them, who save them as well, or the service has taken them
    std::weak_ptr<const void> stillSaving;  // what may yet write over the copy
    SavedBoard::Content replaced;           // the copy, by the last writing
    int writesUnseen = 0;                   // after which the copy was as before
  };

  explicit KeptDrawings(kit::Ref ref);
  // Saves what is kept for whoever uses the program, now and whenever that changes.
  void start();

  // This run may save more of it than the next one would.
  void add(const Drawing& drawing, Drawing now);
  // What is kept of a board that is on the screen again. Whoever takes it answers for it; should
  // the program end before he lets go of `kept`, its next run does.
  struct Taken {
    whiteboard::WbBoard marks;
    kit::Subscription kept;
  };
  Taken takeOut(const QString& meetingId, const QString& boardUuid);

 private:
  void resume();
  kit::Task<> save(QString name, Drawing drawing);
  // Adds it to what others have saved, unless it is there. Whether the copy shows that.
  kit::Task<bool> bring(Drawing& drawing);
  // Whether it is still to be saved from here, and belongs to the person who uses the program now.
  bool has(const QString& name) const {
    return inWork_.value(name) && all().contains(name.toStdString());
  }
  void forget(const QString& name);
  kit::Json all() const;
  void store(const kit::Json& drawings) const;

  kit::Ref ref_;
  std::shared_ptr<services::StorageService> storage_;
  std::shared_ptr<kit::Clock> clock_;
  std::shared_ptr<kit::Random> random_;
  std::shared_ptr<core::ApiClient> client_;
  QHash<QString, SavedBoard::Content> inWork_;  // none for what was taken
};

extern const kit::Provider<std::shared_ptr<KeptDrawings>> keptDrawingsProvider;
// Something that was drawn here could not be saved, and is lost.
extern const kit::Cell<kit::News<>> drawingLostProvider;

}  // namespace providers

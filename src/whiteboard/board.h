// The marks that are on a whiteboard. Whoever has applied the same operations has the same board,
// in whatever order and however often they came.
#pragma once

#include <algorithm>
#include <memory>

#include <QHash>
#include <QRectF>
#include <QSet>

#include "whiteboard/op.h"

namespace whiteboard {

// A stroke, shape or text on a board. Boards and pictures share it.
struct Mark {
  WbOp op;
  std::int64_t madeAt = 0;  // by the clock in its id
  QRectF bounds;            // of its points
};
using MarkPtr = std::shared_ptr<const Mark>;
using Marks = QList<MarkPtr>;

// Whose marks an erase may take away.
enum class Erases { anybodys, own };

class WbBoard {
 public:
  explicit WbBoard(std::int64_t epoch = 0, const QList<WbOp>& ops = {});
  static WbBoard fromJson(const kit::Json& json);
  kit::Json toJson() const;

  std::int64_t epoch() const { return epoch_; }
  // For new operations: also counts clears that were announced but have not arrived.
  std::int64_t newestEpoch() const { return newestEpoch_; }
  // The latest time in an id, for making ids that come after all of them.
  std::int64_t newestTime() const { return marks_.isEmpty() ? 0 : marks_.last()->madeAt; }

  // The oldest first, and thus at the bottom.
  const Marks& marks() const { return marks_; }
  QList<WbOp> ops() const;
  QStringList erased() const { return erased_.keys(); }

  // Whether the marks changed.
  bool apply(const WbOp& op, Erases erases = Erases::anybodys);
  // A clear was announced: what is drawn from now on stays when it comes.
  void expectClear(std::int64_t epoch);
  // Takes over what another copy of this board knows.
  bool merge(const WbBoard& other);
  // Also its clears.
  bool follow(const WbBoard& other);
  // An empty board that was cleared is another one than an empty board.
  bool isLike(const WbBoard& other) const { return epoch_ == other.epoch_ && ids_ == other.ids_; }

  // The last mark that somebody drew, and did not only bring back; none without one.
  MarkPtr lastBy(const QString& identity) const;
  // The marks within the radius of a point.
  QStringList hitTest(QPointF point, double radius) const;

 private:
  bool clear(std::int64_t epoch);
  bool erase(const WbOp& op, Erases erases);
  bool add(const WbOp& op);
  // What the service has is kept, also beyond the limits.
  bool keep(const WbOp& op);
  bool hasRoomFor(const WbOp& op) const;
  bool wasErased(const WbOp& op);
  void remove(const QSet<QString>& ids);

  std::int64_t epoch_ = 0;
  std::int64_t newestEpoch_ = 0;
  Marks marks_;
  QSet<QString> ids_;
  qint64 points_ = 0;
  // Erased marks by id, with the epoch of their erase: late and doubled copies stay away.
  QHash<QString, std::int64_t> erased_;
  // Ids and authors of marks that were erased before they came.
  QHash<std::pair<QString, QString>, std::int64_t> awaited_;
};

}  // namespace whiteboard

#include "ink_front.h"

#include <algorithm>

#include <QFutureWatcher>
#include <QPainter>
#include <QSet>
#include <QtConcurrent>

namespace ui {
namespace {

using namespace whiteboard;

constexpr int tileSide = 256;
// Marks that are drawn at once, on the window's thread, until the picture has them.
constexpr qsizetype mostMissing = 40;

// How many points of a stroke are the same as before; none when it is another mark.
std::optional<qsizetype> grownFrom(const WbOp& before, const WbOp& now) {
  const auto *old = before.as<WbStroke>(), *stroke = now.as<WbStroke>();
  if (before.id != now.id || !old || !stroke || old->points.size() > stroke->points.size() ||
      old->color != stroke->color || old->width != stroke->width)
    return std::nullopt;
  return old->points.size();
}

}  // namespace

InkFront::~InkFront() = default;

void InkFront::setBoard(const Marks& marks, const Scene& scene) {
  if (scene.pixels().isEmpty()) return;
  wantedMarks_ = marks;
  wantedScene_ = scene;
  findMissing();
  startPainting();
}

void InkFront::startPainting() {
  if (isPainting_ || (wantedScene_ == scene_ && wantedMarks_ == marks_)) return;
  isPainting_ = true;
  auto* const watcher = new QFutureWatcher<Result>(this);
  connect(watcher, &QFutureWatcherBase::finished, this, [this, watcher] {
    watcher->deleteLater();
    arrived(watcher->result());
  });
  watcher->setFuture(QtConcurrent::run(&InkFront::paint, picture_, wantedMarks_, wantedScene_));
}

InkFront::Result InkFront::paint(std::shared_ptr<Picture> picture, Marks marks, Scene scene) {
  const QRegion region = picture->show(marks, scene);
  return {picture->image(), region, marks, scene};
}

void InkFront::arrived(const Result& result) {
  isPainting_ = false;
  const bool isMoved = !(scene_ == result.scene);
  image_ = result.image;
  marks_ = result.marks;
  scene_ = result.scene;
  if (isMoved) layTiles();
  touch(result.region);
  findMissing();
  startPainting();
  Q_EMIT changed();
}

void InkFront::layTiles() {
  const QRect all(QPoint(), scene_.pixels());
  QList<Tile> tiles;
  for (int y = 0; y < all.height(); y += tileSide)
    for (int x = 0; x < all.width(); x += tileSide)
      tiles += Tile{all & QRect(x, y, tileSide, tileSide)};
  tiles_ = tiles;
}

void InkFront::findMissing() {
  const auto& before = std::as_const(marks_);
  const auto& now = std::as_const(wantedMarks_);
  const auto [painted, wanted] =
      std::mismatch(before.cbegin(), before.cend(), now.cbegin(), now.cend());
  QSet<const Mark*> rest;
  for (auto it = painted; it != before.cend(); ++it) rest += it->get();
  Marks missing;
  std::copy_if(wanted, now.cend(), std::back_inserter(missing),
               [&](const MarkPtr& mark) { return !rest.contains(mark.get()); });
  // A heap of them comes with the picture.
  if (missing.size() > mostMissing) missing = missing.last(mostMissing);
  if (missing == missing_) return;
  for (const auto& mark : missing_ + missing) touch(areaOf(mark->op));
  missing_ = missing;
}

void InkFront::setLive(const QList<WbOp>& ops) {
  for (qsizetype i = 0; i < std::max(live_.size(), ops.size()); ++i) {
    const auto grown =
        i < live_.size() && i < ops.size() ? grownFrom(live_[i], ops[i]) : std::nullopt;
    if (grown) {
      const auto points = ops[i].as<WbStroke>()->points.size();
      // The line's last bends depend on the points that follow.
      if (*grown < points) touch(areaOf(ops[i], std::max<qsizetype>(0, *grown - 2)));
      continue;
    }
    if (i < live_.size()) touch(areaOf(live_[i]));
    if (i < ops.size()) touch(areaOf(ops[i]));
  }
  live_ = ops;
}

QRect InkFront::areaOf(const WbOp& op, qsizetype fromPoint) const {
  if (fromPoint == 0) return scene_.pixelsOf(paintedArea(op, scene_.size));
  WbOp tail = op;
  auto& points = std::get<WbStroke>(tail.what).points;
  points = points.mid(fromPoint);
  return scene_.pixelsOf(paintedArea(tail, scene_.size));
}

void InkFront::touch(const QRegion& region) {
  if (region.isEmpty()) return;
  for (auto& tile : tiles_)
    if (!tile.isOld) tile.isOld = region.intersects(tile.pixels);
}

void InkFront::forgetTaken() {
  for (auto& tile : tiles_) tile.isOld = true;
}

QImage InkFront::take(qsizetype index) {
  auto& tile = tiles_[index];
  tile.isOld = false;
  QImage image = image_.copy(tile.pixels);
  QPainter painter(&image);
  scene_.begin(painter, tile.pixels);
  const auto draw = [&](const WbOp& op) { paintOp(painter, scene_.size, op); };
  for (const auto& mark : missing_) draw(mark->op);
  for (const auto& op : live_) draw(op);
  return image;
}

}  // namespace ui

#include "whiteboard/picture.h"

#include <algorithm>
#include <cmath>

#include <QHash>
#include <QPainter>
#include <QtConcurrent>
#include <QThreadPool>

namespace whiteboard {
namespace {

constexpr int bandHeight = 96;

// How far the picture moved between two views, when that is a number of whole pixels.
std::optional<QPoint> movement(const Scene& from, const Scene& to) {
  if (from.size != to.size || from.pixelRatio != to.pixelRatio || from.view.scale != to.view.scale)
    return std::nullopt;
  const QPointF moved = to.view.toScreen(from.view.offset, to.size) * to.pixelRatio;
  const QPoint whole = moved.toPoint();
  const QPointF rest = moved - whole;
  if (std::abs(rest.x()) + std::abs(rest.y()) > 0.02) return std::nullopt;
  return whole;
}

// Not the common threads: the window waits for those when it scales a picture. One processor is
// left to it; whoever paints helps himself.
QThreadPool& painters() {
  static QThreadPool pool;
  pool.setMaxThreadCount(std::max(1, QThread::idealThreadCount() - 2));
  return pool;
}

}  // namespace

QRect Scene::pixelsOf(const QRectF& painted) const {
  const QPointF origin(view.offset.x() * size.width(), view.offset.y() * size.height());
  const double scale = view.scale * pixelRatio;
  const QRectF area((painted.topLeft() - origin) * scale, painted.size() * scale);
  // Far away marks must not overflow whole numbers.
  const QRectF nearby(QPointF(-1e6, -1e6), QPointF(1e6, 1e6));
  return (area & nearby).toAlignedRect().adjusted(-1, -1, 1, 1);
}

void Scene::begin(QPainter& painter, const QRect& part) const {
  painter.setRenderHint(QPainter::Antialiasing);
  painter.setClipRect(QRect(QPoint(), part.size()));
  painter.translate(-part.topLeft());
  painter.scale(pixelRatio, pixelRatio);
  applyViewport(painter, size, view);
}

QRegion Picture::show(const Marks& marks, const Scene& scene) {
  QRegion region = follow(scene) + take(marks);
  region &= image_.rect();
  paint(region);
  return region;
}

QRegion Picture::follow(const Scene& scene) {
  const Scene before = std::exchange(scene_, scene);
  if (before == scene) return {};
  if (before.size != scene.size) {
    for (auto& one : shown_) one.painted = paintedArea(one.mark->op, scene.size);
  }
  const auto from = movement(anchor_, before), to = movement(anchor_, scene);
  if (image_.isNull() || !from || !to) {
    anchor_ = scene;
    image_ = QImage(scene.pixels(), QImage::Format_RGB32);
    return image_.rect();
  }
  const QPoint by = *to - *from;
  const QImage old = std::exchange(image_, QImage(image_.size(), image_.format()));
  QPainter(&image_).drawImage(by, old);
  return QRegion(image_.rect()) - image_.rect().translated(by);
}

// Finds what differs between the marks shown and the new ones, which is little as a rule.
QRegion Picture::take(const Marks& marks) {
  const auto isSame = [](const Shown& shown, const MarkPtr& mark) { return shown.mark == mark; };
  const auto [oldFrom, newFrom] =
      std::mismatch(shown_.cbegin(), shown_.cend(), marks.cbegin(), marks.cend(), isSame);
  const auto [oldTo, newTo] =
      std::mismatch(shown_.crbegin(), std::make_reverse_iterator(oldFrom), marks.crbegin(),
                    std::make_reverse_iterator(newFrom), isSame);

  QRegion changed;
  QHash<const Mark*, QRectF> gone;
  for (auto it = oldFrom; it != oldTo.base(); ++it) gone.insert(it->mark.get(), it->painted);
  QList<Shown> middle;
  for (auto it = newFrom; it != newTo.base(); ++it) {
    if (const auto known = gone.constFind(it->get()); known != gone.cend()) {
      middle += {*it, *known};
      gone.erase(known);
    } else {
      middle += {*it, paintedArea((*it)->op, scene_.size)};
      changed += scene_.pixelsOf(middle.last().painted);
    }
  }
  for (const QRectF& painted : gone) changed += scene_.pixelsOf(painted);

  const auto first = oldFrom - shown_.cbegin();
  const auto removed = oldTo.base() - oldFrom;
  if (removed > 0) shown_.remove(first, removed);
  if (first == shown_.size())
    shown_ += middle;
  else
    for (qsizetype i = 0; i < middle.size(); ++i) shown_.insert(first + i, middle[i]);
  return changed;
}

void Picture::paint(const QRegion& region) {
  // Many small areas cost more than the one around them.
  const QRegion areas = region.rectCount() > 16 ? QRegion(region.boundingRect()) : region;
  QList<QRect> parts;
  for (const QRect& area : areas)
    for (int top = area.top(); top <= area.bottom(); top += bandHeight)
      parts += area & QRect(area.left(), top, area.width(), bandHeight);
  uchar* const bits = image_.bits();
  QtConcurrent::blockingMap(&painters(), parts, [&](const QRect& part) { paintPart(part, bits); });
}

void Picture::paintPart(const QRect& part, uchar* bits) const {
  const auto line = image_.bytesPerLine();
  QImage target(bits + part.top() * line + part.left() * 4, part.width(), part.height(), line,
                image_.format());
  target.fill(paperColor);
  QPainter painter(&target);
  scene_.begin(painter, part);
  for (const auto& one : shown_)
    if (scene_.pixelsOf(one.painted).intersects(part)) paintOp(painter, scene_.size, one.mark->op);
}

}  // namespace whiteboard

#include "whiteboard/board.h"

#include <algorithm>
#include <cmath>

namespace whiteboard {
namespace {

// How far ahead of the board an operation's epoch may be: clears can be overtaken, not by much.
constexpr std::int64_t epochsAhead = 1000;
// Ids that claim a later time than this count as of this time.
constexpr std::int64_t latestTime = 4'000'000'000'000'000;

// Ids end in "_<microseconds>_<counter>". None for ids of another make.
std::optional<std::int64_t> timeIn(const QString& id) {
  const auto counter = id.lastIndexOf(u'_');
  const auto time = counter > 0 ? id.lastIndexOf(u'_', counter - 1) : -1;
  if (time < 0) return std::nullopt;
  bool isNumber = false;
  const auto micros = QStringView(id).mid(time + 1, counter - time - 1).toLongLong(&isNumber);
  if (!isNumber || micros < 0) return std::nullopt;
  return std::min<std::int64_t>(micros, latestTime);
}

QRectF spanned(QPointF a, QPointF b) { return QRectF(a, b).normalized(); }

double textWidth(const WbText& text) {
  return text.size * 0.7 * static_cast<double>(text.text.size());
}

QRectF boundsOf(const WbOp& op) {
  if (const auto* shape = op.as<WbShape>()) return spanned(shape->a, shape->b);
  if (const auto* text = op.as<WbText>()) return {text->at, QSizeF(textWidth(*text), text->size)};
  const auto* stroke = op.as<WbStroke>();
  if (!stroke || stroke->points.isEmpty()) return {};
  QPointF low = stroke->points.first(), high = low;
  for (const QPointF& point : stroke->points) {
    low = {std::min(low.x(), point.x()), std::min(low.y(), point.y())};
    high = {std::max(high.x(), point.x()), std::max(high.y(), point.y())};
  }
  return {low, high};
}

qint64 pointsOf(const WbOp& op) {
  const auto* stroke = op.as<WbStroke>();
  return stroke ? stroke->points.size() : 1;
}

double distanceToSegment(QPointF at, QPointF from, QPointF to) {
  const QPointF way = to - from, there = at - from;
  const double length = QPointF::dotProduct(way, way);
  const double part =
      length > 0 ? std::clamp(QPointF::dotProduct(there, way) / length, 0.0, 1.0) : 0;
  const QPointF rest = there - part * way;
  return std::hypot(rest.x(), rest.y());
}

// A quick hand leaves its points far apart: what counts is the line that is seen.
bool isNearLine(const Points& points, QPointF at, double radius) {
  for (qsizetype i = 0; i < points.size(); ++i)
    if (distanceToSegment(at, points[std::max<qsizetype>(i - 1, 0)], points[i]) <= radius)
      return true;
  return false;
}

bool isHit(const Mark& mark, QPointF at, double radius) {
  if (mark.op.as<WbUnread>()) return false;
  const QRectF reach = mark.bounds.adjusted(-radius, -radius, radius, radius);
  if (const auto* text = mark.op.as<WbText>())
    return at.x() >= reach.left() && at.x() <= reach.right() &&
           std::abs(at.y() - text->at.y()) <= text->size;
  if (at.x() < reach.left() || at.y() < reach.top()) return false;
  if (const auto* stroke = mark.op.as<WbStroke>()) return isNearLine(stroke->points, at, radius);
  return at.x() < reach.right() && at.y() < reach.bottom();
}

}  // namespace

WbBoard::WbBoard(std::int64_t epoch, const QList<WbOp>& ops) : epoch_(epoch), newestEpoch_(epoch) {
  for (const auto& op : ops) apply(op);
}

WbBoard WbBoard::fromJson(const kit::Json& json) {
  const auto epoch =
      std::clamp(kit::integerMember(json, "epoch").value_or(0), -Limits::epoch, Limits::epoch);
  WbBoard board(std::max<std::int64_t>(epoch - epochsAhead, 0));
  if (const auto* ops = kit::member(json, "ops"); ops && ops->is_array())
    for (const auto& entry : *ops) {
      if (!entry.is_object()) continue;
      const auto op = WbOp::fromJson(entry);
      board.keep(op ? *op : WbOp::unread(entry, epoch));
    }
  board.epoch_ = epoch;
  board.newestEpoch_ = std::max(board.newestEpoch_, board.epoch_);
  if (const auto* erased = kit::member(json, "erased"); erased && erased->is_array())
    for (const auto& id : *erased)
      if (id.is_string() && id.get<QString>().size() <= Limits::idLength &&
          board.erased_.size() < Limits::boardOps)
        board.erased_.insert(id.get<QString>(), board.epoch_);
  return board;
}

kit::Json WbBoard::toJson() const {
  auto ops = kit::Json::array();
  for (const auto& mark : marks_) ops.push_back(mark->op.toJson());
  kit::Json json{{"v", 1}, {"epoch", epoch_}, {"ops", std::move(ops)}};
  if (erased_.isEmpty()) return json;
  // Whoever was away learns from these what went meanwhile.
  auto& erased = json["erased"] = kit::Json::array();
  for (const auto& id : this->erased()) erased.push_back(id);
  return json;
}

QList<WbOp> WbBoard::ops() const {
  QList<WbOp> ops;
  for (const auto& mark : marks_) ops += mark->op;
  return ops;
}

bool WbBoard::apply(const WbOp& op, Erases erases) {
  if (op.epoch < epoch_) return false;
  const bool isClear = op.as<WbClear>() != nullptr;
  if (!isClear && op.epoch > epoch_ + epochsAhead) return false;
  newestEpoch_ = std::max(newestEpoch_, op.epoch);
  if (isClear) return clear(op.epoch);
  return op.as<WbErase>() ? erase(op, erases) : add(op);
}

void WbBoard::expectClear(std::int64_t epoch) {
  if (epoch <= epoch_ + epochsAhead) newestEpoch_ = std::max(newestEpoch_, epoch);
}

bool WbBoard::merge(const WbBoard& other) {
  QSet<QString> gone;
  for (auto it = other.erased_.keyBegin(); it != other.erased_.keyEnd(); ++it) {
    if (erased_.size() < Limits::boardOps) erased_.insert(*it, std::max(epoch_, other.epoch_));
    if (ids_.contains(*it)) gone += *it;
  }
  remove(gone);
  bool changed = !gone.isEmpty();
  for (const auto& mark : other.marks_) changed |= keep(mark->op);
  return changed;
}

bool WbBoard::keep(const WbOp& op) {
  return apply(hasRoomFor(op) ? op : WbOp::unread(op.toJson(), op.epoch));
}

bool WbBoard::follow(const WbBoard& other) {
  const bool isCleared = apply({.epoch = other.epoch_, .what = WbClear()});
  return merge(other) || isCleared;
}

// Marks of the new epoch may have overtaken the clear: they stay.
bool WbBoard::clear(std::int64_t epoch) {
  epoch_ = epoch;
  const auto isOld = [epoch](auto it) { return it.value() < epoch; };
  erased_.removeIf(isOld);
  awaited_.removeIf(isOld);
  QSet<QString> old;
  for (const auto& mark : marks_)
    if (mark->op.epoch < epoch) old += mark->op.id;
  remove(old);
  return !old.isEmpty();
}

bool WbBoard::erase(const WbOp& op, Erases erases) {
  QSet<QString> wanted;
  for (const auto& id : op.as<WbErase>()->ids)
    if (ids_.contains(id))
      wanted += id;
    else if (erased_.size() + awaited_.size() >= Limits::boardOps)
      break;
    else if (erases == Erases::anybodys)
      erased_.insert(id, op.epoch);
    else if (!erased_.contains(id))
      awaited_.insert({id, op.by}, op.epoch);
  if (wanted.isEmpty()) return false;
  if (erases == Erases::own)
    for (const auto& mark : marks_)
      if (mark->op.by != op.by) wanted.remove(mark->op.id);
  for (const auto& id : wanted) erased_.insert(id, op.epoch);
  remove(wanted);
  return !wanted.isEmpty();
}

bool WbBoard::add(const WbOp& op) {
  if (ids_.contains(op.id) || wasErased(op)) return false;
  if (!hasRoomFor(op) || op.id.size() > Limits::idLength) return false;
  const auto time = timeIn(op.id);
  const auto mark =
      std::make_shared<const Mark>(Mark{op, time.value_or(newestTime()), boundsOf(op)});
  const auto isBefore = [](const MarkPtr& a, const MarkPtr& b) {
    return a->madeAt != b->madeAt ? a->madeAt < b->madeAt : a->op.id < b->op.id;
  };
  marks_.insert(time ? std::ranges::upper_bound(marks_, mark, isBefore) : marks_.cend(), mark);
  ids_ += op.id;
  points_ += pointsOf(op);
  return true;
}

bool WbBoard::hasRoomFor(const WbOp& op) const {
  return op.as<WbUnread>() ||
         (marks_.size() < Limits::boardOps && points_ + pointsOf(op) <= Limits::boardPoints);
}

bool WbBoard::wasErased(const WbOp& op) {
  if (erased_.contains(op.id)) return true;
  const auto awaited = awaited_.constFind({op.id, op.by});
  if (awaited == awaited_.cend()) return false;
  erased_.insert(op.id, *awaited);
  awaited_.erase(awaited);
  return true;
}

void WbBoard::remove(const QSet<QString>& ids) {
  if (ids.isEmpty()) return;
  ids_.subtract(ids);
  marks_.removeIf([&](const MarkPtr& mark) {
    const bool goes = ids.contains(mark->op.id);
    if (goes) points_ -= pointsOf(mark->op);
    return goes;
  });
}

// Ids begin with the identity of whoever drew a mark first.
MarkPtr WbBoard::lastBy(const QString& identity) const {
  const auto found = std::find_if(marks_.crbegin(), marks_.crend(), [&](const MarkPtr& mark) {
    const auto& op = mark->op;
    if (op.by != identity || op.as<WbUnread>()) return false;
    return identity.isEmpty() || op.id.section(u'_', 0, -3) == identity;
  });
  return found == marks_.crend() ? nullptr : *found;
}

QStringList WbBoard::hitTest(QPointF point, double radius) const {
  QStringList ids;
  for (const auto& mark : marks_)
    if (isHit(*mark, point, radius)) ids += mark->op.id;
  return ids;
}

}  // namespace whiteboard

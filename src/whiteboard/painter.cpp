#include "whiteboard/painter.h"

#include <algorithm>
#include <array>
#include <cmath>

#include <QBuffer>
#include <QFont>
#include <QImage>
#include <QPainter>
#include <QPainterPath>
#include <QTextLayout>

namespace whiteboard {
namespace {

constexpr QSize exported(1600, 900);

double shortestSide(QSizeF size) { return std::min(size.width(), size.height()); }

double lineWidth(double width, QSizeF size) {
  return std::clamp(width * shortestSide(size), 1.0, 200.0);
}

QPointF onSurface(QPointF point, QSizeF size) {
  return {point.x() * size.width(), point.y() * size.height()};
}

QRectF onSurface(const QRectF& area, QSizeF size) {
  return {onSurface(area.topLeft(), size), onSurface(area.bottomRight(), size)};
}

// Pieces that cannot be seen are left out.
QPainterPath lineThrough(const Points& points, QSizeF size, const QRectF& seen) {
  QPainterPath path;
  if (points.isEmpty()) return path;
  QPointF from = onSurface(points.first(), size);
  if (points.size() == 1) {
    // A path without length is not drawn at all.
    path.moveTo(from);
    path.lineTo(from + QPointF(0.01, 0));
  }
  bool isDrawing = false;
  for (qsizetype i = 1; i < points.size(); ++i) {
    const QPointF to = onSurface(points[i], size);
    const bool isSeen =
        std::max(from.x(), to.x()) >= seen.left() && std::min(from.x(), to.x()) <= seen.right() &&
        std::max(from.y(), to.y()) >= seen.top() && std::min(from.y(), to.y()) <= seen.bottom();
    if (isSeen && !isDrawing) path.moveTo(from);
    if (isSeen) path.lineTo(to);
    isDrawing = isSeen;
    from = to;
  }
  return path;
}

// What the painter shows of a mark whose lines are this wide.
QRectF seenArea(const QPainter& painter, double lineWidth) {
  constexpr double everything = 1e9;
  if (!painter.hasClipping()) return {-everything, -everything, 2 * everything, 2 * everything};
  const double margin = lineWidth / 2 + 2;
  return painter.clipBoundingRect().adjusted(-margin, -margin, margin, margin);
}

void paint(QPainter& painter, QSizeF size, const WbStroke& stroke) {
  const bool isPen = stroke.tool == WbStrokeTool::pen;
  QColor color = QColor::fromRgb(stroke.color);
  color.setAlphaF(isPen ? 1 : 0.35F);
  const double width = lineWidth(stroke.width, size);
  painter.setCompositionMode(isPen ? QPainter::CompositionMode_SourceOver
                                   : QPainter::CompositionMode_Multiply);
  painter.strokePath(lineThrough(stroke.points, size, seenArea(painter, width)),
                     QPen(color, width, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
}

void paintArrowHead(QPainter& painter, QPointF from, QPointF to, double width) {
  const QPointF way = to - from;
  const double length = std::hypot(way.x(), way.y());
  if (length < 1) return;
  const QPointF u = way / length;
  const double barb = std::clamp(width * 4, 8.0, 40.0);
  constexpr double cosine = 0.866, sine = 0.5;  // of 30 degrees
  for (const double side : {sine, -sine})
    painter.drawLine(
        to, to - barb * QPointF(u.x() * cosine + u.y() * side, -u.x() * side + u.y() * cosine));
}

void paint(QPainter& painter, QSizeF size, const WbShape& shape) {
  const double width = lineWidth(shape.width, size);
  const QPointF a = onSurface(shape.a, size), b = onSurface(shape.b, size);
  painter.setCompositionMode(QPainter::CompositionMode_SourceOver);
  painter.setPen(
      QPen(QColor::fromRgba(shape.color), width, Qt::SolidLine, Qt::RoundCap, Qt::MiterJoin));
  painter.setBrush(Qt::NoBrush);
  switch (shape.kind) {
    case WbShapeKind::rect:
      return painter.drawRect(QRectF(a, b).normalized());
    case WbShapeKind::ellipse:
      return painter.drawEllipse(QRectF(a, b).normalized());
    case WbShapeKind::arrow:
      paintArrowHead(painter, a, b, width);
      [[fallthrough]];
    case WbShapeKind::line:
      return painter.drawLine(a, b);
  }
}

// Laid out once in a size of its own and then scaled, so that lines break alike on every surface.
class Writing {
 public:
  Writing(const WbText& text, QSizeF size)
      : scale_(std::clamp(text.size * shortestSide(size), 8.0, 200.0) / fontSize) {
    QFont font;
    font.setPixelSize(fontSize);
    font.setWeight(QFont::Medium);
    font.setHintingPreference(QFont::PreferNoHinting);
    QTextOption option(Qt::AlignLeft);
    // That of its first word: "write HTML" would read "HTML write" in Arabic.
    option.setTextDirection(Qt::LayoutDirectionAuto);
    option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
    layout_.setFont(font);
    layout_.setTextOption(option);
    layout_.setText(QString(text.text).replace(u'\n', QChar::LineSeparator));
    layout_.beginLayout();
    double top = 0;
    for (QTextLine line = layout_.createLine(); line.isValid(); line = layout_.createLine()) {
      line.setLineWidth(size.width() / scale_);
      line.setPosition({0, top});
      top += line.height();
    }
    layout_.endLayout();
  }

  QSizeF size() const { return layout_.boundingRect().size() * scale_; }
  void paint(QPainter& painter, QPointF at) const {
    painter.translate(at);
    painter.scale(scale_, scale_);
    layout_.draw(&painter, {});
  }

 private:
  static constexpr int fontSize = 48;
  double scale_;
  QTextLayout layout_;
};

void paint(QPainter& painter, QSizeF size, const WbText& text) {
  painter.save();
  painter.setCompositionMode(QPainter::CompositionMode_SourceOver);
  painter.setPen(QColor::fromRgba(text.color));
  Writing(text, size).paint(painter, onSurface(text.at, size));
  painter.restore();
}

void paint(QPainter&, QSizeF, const WbErase&) {}
void paint(QPainter&, QSizeF, const WbClear&) {}
void paint(QPainter&, QSizeF, const WbUnread&) {}

QRectF areaOf(const Points& points) {
  const auto byX = [](QPointF a, QPointF b) { return a.x() < b.x(); };
  const auto byY = [](QPointF a, QPointF b) { return a.y() < b.y(); };
  const auto [left, right] = std::ranges::minmax_element(points, byX);
  const auto [top, bottom] = std::ranges::minmax_element(points, byY);
  return {QPointF(left->x(), top->y()), QPointF(right->x(), bottom->y())};
}

QRectF widened(const QRectF& area, double by) { return area.adjusted(-by, -by, by, by); }

}  // namespace

void paintOp(QPainter& painter, QSizeF size, const WbOp& op) {
  std::visit([&](const auto& mark) { paint(painter, size, mark); }, op.what);
}

QRectF paintedArea(const WbOp& op, QSizeF size) {
  if (const auto* stroke = op.as<WbStroke>(); stroke && !stroke->points.isEmpty())
    return widened(onSurface(areaOf(stroke->points), size), lineWidth(stroke->width, size) / 2 + 1);
  if (const auto* shape = op.as<WbShape>()) {
    constexpr double longestBarb = 40;
    const bool isArrow = shape->kind == WbShapeKind::arrow;
    return widened(onSurface(QRectF(shape->a, shape->b).normalized(), size),
                   lineWidth(shape->width, size) + 1 + (isArrow ? longestBarb : 0));
  }
  if (const auto* text = op.as<WbText>()) {
    const QSizeF written = Writing(*text, size).size();
    // Some letters reach beyond their line.
    return widened({onSurface(text->at, size), written}, written.height() / 4 + 2);
  }
  return {};
}

std::optional<QRectF> contentBounds(const Marks& marks) {
  std::optional<QRectF> all;
  for (const auto& mark : marks) {
    const auto* stroke = mark->op.as<WbStroke>();
    if (mark->op.as<WbUnread>() || (stroke && stroke->points.isEmpty())) continue;
    const QRectF& one = mark->bounds;
    // Not QRectF::united(): it leaves out what has no width or height.
    all = !all ? one
               : QRectF(QPointF(std::min(all->left(), one.left()), std::min(all->top(), one.top())),
                        QPointF(std::max(all->right(), one.right()),
                                std::max(all->bottom(), one.bottom())));
  }
  return all;
}

QByteArray renderBoardPng(const Marks& marks) {
  QImage image(exported, QImage::Format_RGB32);
  image.fill(paperColor);
  QPainter painter(&image);
  if (!painter.isActive()) return {};
  painter.setRenderHint(QPainter::Antialiasing);
  applyViewport(painter, exported, WbViewport::fitTo(contentBounds(marks)));
  for (const auto& mark : marks) paintOp(painter, exported, mark->op);
  painter.end();
  QByteArray png;
  QBuffer buffer(&png);
  return image.save(&buffer, "PNG") ? png : QByteArray();
}

}  // namespace whiteboard

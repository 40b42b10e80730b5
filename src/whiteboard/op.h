// What people do to a whiteboard, one operation at a time, and how it is written down.
//
// Points are fractions of the board's width and height; the view can go beyond 0 to 1. Widths and
// text sizes are fractions of the drawing surface's shortest side. Colours are 0xAARRGGBB.
#pragma once

#include <cstdint>
#include <optional>
#include <variant>

#include <QList>
#include <QPointF>
#include <QStringList>

#include "kit/json.h"

namespace whiteboard {

using Points = QList<QPointF>;

enum class WbStrokeTool { pen, highlighter };
enum class WbShapeKind { rect, ellipse, line, arrow };

struct WbStroke {
  std::uint32_t color = 0xFFFFFFFF;
  double width = 0.004;
  WbStrokeTool tool = WbStrokeTool::pen;
  Points points;
  friend bool operator==(const WbStroke&, const WbStroke&) = default;
};

struct WbShape {
  std::uint32_t color = 0xFFFFFFFF;
  double width = 0.004;
  WbShapeKind kind = WbShapeKind::rect;
  QPointF a;
  QPointF b;  // where an arrow points
  friend bool operator==(const WbShape&, const WbShape&) = default;
};

struct WbText {
  std::uint32_t color = 0xFFFFFFFF;
  double size = 0.03;
  QPointF at;  // its top left corner
  QString text;
  friend bool operator==(const WbText&, const WbText&) = default;
};

struct WbErase {
  QStringList ids;
  friend bool operator==(const WbErase&, const WbErase&) = default;
};

// Its epoch is the board's new one.
struct WbClear {
  friend bool operator==(const WbClear&, const WbClear&) = default;
};

// What this version cannot read, or has no room for. Nobody sees it here; it stays on the board for
// those who can.
struct WbUnread {
  kit::Json json;
  friend bool operator==(const WbUnread&, const WbUnread&) = default;
};

struct WbOp {
  QString id;
  QString by;              // the author's identity in the media room
  std::int64_t epoch = 0;  // raised by every clear
  std::variant<WbStroke, WbShape, WbText, WbErase, WbClear, WbUnread> what;

  // None for what is no operation, or a larger one than anybody draws.
  static std::optional<WbOp> fromJson(const kit::Json& json);
  // An entry of a board of this epoch, as it is.
  static WbOp unread(const kit::Json& json, std::int64_t epoch);
  kit::Json toJson() const;

  template <typename T>
  const T* as() const {
    return std::get_if<T>(&what);
  }
  friend bool operator==(const WbOp&, const WbOp&) = default;
};

// Strangers' operations are kept within these.
struct Limits {
  static constexpr int idLength = 200;
  static constexpr int textLength = 2000;
  static constexpr int strokePoints = 50'000;
  static constexpr int erasedIds = 20'000;
  static constexpr int boardOps = 50'000;
  static constexpr int boardPoints = 5'000'000;
  static constexpr std::int64_t epoch = 1'000'000'000'000;
  static constexpr double coordinate = 10'000;
};

// A point as it arrives at the others: to a ten-thousandth.
QPointF onGrid(QPointF point);

kit::Json encodePoints(const Points& points);
// Throws on entries that are no numbers; what is no list has no points.
Points decodePoints(const kit::Json& value);

// The parts of an operation that live previews share.
std::optional<WbStroke> readStroke(const kit::Json& json);
void writeStroke(const WbStroke& stroke, kit::Json& json);

}  // namespace whiteboard

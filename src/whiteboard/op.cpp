#include "whiteboard/op.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>

namespace whiteboard {
namespace {

using kit::Json;

struct Unreadable : std::runtime_error {
  using runtime_error::runtime_error;
};

double numberFrom(const Json& value) {
  if (value.is_null()) return 0;
  if (!value.is_number()) throw Unreadable("no number");
  return value.get<double>();
}

double coordinateFrom(const Json& value) {
  const double number = numberFrom(value);
  if (!(std::abs(number) <= Limits::coordinate)) throw Unreadable("beyond every board");
  return number;
}

double sizeFrom(const Json& json, std::string_view key, double otherwise) {
  const auto* value = kit::member(json, key);
  const double size = value ? numberFrom(*value) : otherwise;
  if (!(size >= 0 && size <= 1)) throw Unreadable("no size of a line or text");
  return size;
}

std::int64_t integerFrom(const Json& json, std::string_view key, std::int64_t otherwise) {
  if (!kit::member(json, key)) return otherwise;
  const auto value = kit::integerMember(json, key);
  if (!value) throw Unreadable("no integer");
  return *value;
}

std::uint32_t colorFrom(const Json& json) {
  return static_cast<std::uint32_t>(integerFrom(json, "c", 0xFFFFFFFF));
}

QString textFrom(const Json& json, std::string_view key, int limit) {
  const auto* value = kit::member(json, key);
  if (!value) return {};
  if (!value->is_string()) throw Unreadable("no text");
  const auto text = value->get<QString>();
  if (text.size() > limit) throw Unreadable("too long a text");
  return text;
}

QPointF pointFrom(const Json& json, std::string_view key) {
  const auto* value = kit::member(json, key);
  if (!value || !value->is_array() || value->size() < 2) return {};
  return {coordinateFrom((*value)[0]), coordinateFrom((*value)[1])};
}

Json pointToJson(QPointF point) {
  const QPointF sent = onGrid(point);
  return Json::array({sent.x(), sent.y()});
}

constexpr std::array shapeNames{"rect", "ellipse", "line", "arrow"};

WbStroke strokeFrom(const Json& json) {
  WbStroke stroke;
  stroke.color = colorFrom(json);
  stroke.width = sizeFrom(json, "w", stroke.width);
  if (kit::textMember(json, "tl") == QStringLiteral("highlighter"))
    stroke.tool = WbStrokeTool::highlighter;
  if (const auto* points = kit::member(json, "p")) stroke.points = decodePoints(*points);
  return stroke;
}

WbShape shapeFrom(const Json& json) {
  WbShape shape;
  shape.color = colorFrom(json);
  shape.width = sizeFrom(json, "w", shape.width);
  const auto name = kit::textMember(json, "k");
  for (std::size_t i = 0; i < shapeNames.size(); ++i)
    if (name == QLatin1String(shapeNames[i])) shape.kind = static_cast<WbShapeKind>(i);
  shape.a = pointFrom(json, "a");
  shape.b = pointFrom(json, "b");
  return shape;
}

WbText writingFrom(const Json& json) {
  WbText text;
  text.color = colorFrom(json);
  text.size = sizeFrom(json, "sz", text.size);
  text.at = pointFrom(json, "at");
  text.text = textFrom(json, "s", Limits::textLength);
  return text;
}

WbErase eraseFrom(const Json& json) {
  WbErase erase;
  const auto* ids = kit::member(json, "ids");
  if (!ids || !ids->is_array()) return erase;
  if (ids->size() > Limits::erasedIds) throw Unreadable("too many ids");
  for (const auto& id : *ids)
    if (id.is_string() && id.get_ref<const std::string&>().size() <= Limits::idLength)
      erase.ids += id.get<QString>();
  return erase;
}

// Writes what one kind has beyond the common members.
struct Writer {
  Json& json;

  void operator()(const WbStroke& stroke) const { writeStroke(stroke, json); }
  void operator()(const WbShape& shape) const {
    json["c"] = shape.color;
    json["w"] = shape.width;
    json["k"] = shapeNames[static_cast<std::size_t>(shape.kind)];
    json["a"] = pointToJson(shape.a);
    json["b"] = pointToJson(shape.b);
  }
  void operator()(const WbText& text) const {
    json["c"] = text.color;
    json["sz"] = text.size;
    json["at"] = pointToJson(text.at);
    json["s"] = text.text;
  }
  void operator()(const WbErase& erase) const {
    auto& ids = json["ids"] = Json::array();
    for (const auto& id : erase.ids) ids.push_back(id);
  }
  void operator()(const WbClear&) const {}
  void operator()(const WbUnread&) const {}
};

// By the place of each kind in WbOp::what.
constexpr std::array kindNames{"s", "h", "x", "e", "c"};

}  // namespace

QPointF onGrid(QPointF point) {
  return {std::round(point.x() * 10'000) / 10'000, std::round(point.y() * 10'000) / 10'000};
}

Json encodePoints(const Points& points) {
  Json flat = Json::array();
  for (const QPointF& point : points) {
    const QPointF sent = onGrid(point);
    flat.push_back(sent.x());
    flat.push_back(sent.y());
  }
  return flat;
}

Points decodePoints(const Json& value) {
  Points points;
  if (!value.is_array()) return points;
  const auto count = value.size() / 2;
  if (count > Limits::strokePoints) throw Unreadable("too many points");
  points.reserve(static_cast<qsizetype>(count));
  for (std::size_t i = 0; i < count; ++i)
    points.emplace_back(coordinateFrom(value[2 * i]), coordinateFrom(value[2 * i + 1]));
  return points;
}

std::optional<WbStroke> readStroke(const Json& json) {
  try {
    return strokeFrom(json);
  } catch (const Unreadable&) {
    return std::nullopt;
  }
}

void writeStroke(const WbStroke& stroke, Json& json) {
  json["c"] = stroke.color;
  json["w"] = stroke.width;
  json["tl"] = stroke.tool == WbStrokeTool::pen ? "pen" : "highlighter";
  json["p"] = encodePoints(stroke.points);
}

std::optional<WbOp> WbOp::fromJson(const Json& json) {
  const auto kind = kit::textMember(json, "t");
  if (!kind) return std::nullopt;
  try {
    WbOp op;
    op.id = textFrom(json, "id", Limits::idLength);
    op.by = textFrom(json, "by", Limits::idLength);
    op.epoch = std::clamp(integerFrom(json, "ep", 0), -Limits::epoch, Limits::epoch);
    if (op.id.isEmpty()) return std::nullopt;
    if (*kind == u"s")
      op.what = strokeFrom(json);
    else if (*kind == u"h")
      op.what = shapeFrom(json);
    else if (*kind == u"x")
      op.what = writingFrom(json);
    else if (*kind == u"e")
      op.what = eraseFrom(json);
    else if (*kind == u"c")
      op.what = WbClear();
    else
      return std::nullopt;
    return op;
  } catch (const Unreadable&) {
    return std::nullopt;
  }
}

WbOp WbOp::unread(const Json& json, std::int64_t epoch) {
  const auto id = kit::textMember(json, "id").value_or(QString());
  return {id.isEmpty() ? kit::toJsonText(json) : id,
          kit::textMember(json, "by").value_or(QString()),
          kit::integerMember(json, "ep").value_or(epoch), WbUnread{json}};
}

Json WbOp::toJson() const {
  if (const auto* unread = as<WbUnread>()) return unread->json;
  Json json{{"t", kindNames[what.index()]}, {"id", id}, {"by", by}, {"ep", epoch}};
  std::visit(Writer{json}, what);
  return json;
}

}  // namespace whiteboard

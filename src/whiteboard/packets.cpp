#include "whiteboard/packets.h"

#include <algorithm>

#include <QStringDecoder>

namespace whiteboard {
namespace {

using namespace std::chrono_literals;
using kit::Json;

constexpr int chunkPoints = 200;
constexpr int mostChunks = Limits::strokePoints / chunkPoints;
constexpr kit::Duration patience = 15s;
// Strokes of one sender that are on their way at the same time.
constexpr int strokesUnderWay = 32;

bool isOfKind(const Json& json, QStringView kind) { return kit::textMember(json, "t") == kind; }

}  // namespace

std::optional<Json> wbDecode(const QByteArray& bytes) {
  QStringDecoder decode(QStringDecoder::Utf8, QStringDecoder::Flag::Stateless);
  const QString text = decode(bytes);
  auto json = kit::parseJson(bytes);
  if (decode.hasError() || !json || !json->is_object()) return std::nullopt;
  return json;
}

QList<QByteArray> packetsOf(const WbOp& op) {
  if (op.as<WbStroke>()) return WbStrokeChunker::encode(op);
  const QByteArray whole = kit::toJsonBytes(op.toJson());
  const auto* erase = op.as<WbErase>();
  if (whole.size() <= mostPacketBytes || !erase || erase->ids.size() < 2) return {whole};
  const auto half = erase->ids.size() / 2;
  WbOp first = op, second = op;
  first.what = WbErase{erase->ids.first(half)};
  second.what = WbErase{erase->ids.sliced(half)};
  return packetsOf(first) + packetsOf(second);
}

QList<QByteArray> WbStrokeChunker::encode(const WbOp& op) {
  WbOp part = op;
  auto& stroke = std::get<WbStroke>(part.what);
  const Points all = stroke.points;
  QList<QByteArray> packets;
  for (qsizetype from = 0; from == 0 || from < all.size(); from += chunkPoints) {
    stroke.points = all.mid(from, chunkPoints);
    auto json = part.toJson();
    json["k"] = packets.size();
    json["l"] = from + chunkPoints >= all.size();
    packets += kit::toJsonBytes(json);
  }
  return packets;
}

std::optional<WbOp> WbChunkAssembler::feed(const Json& packet, const QString& sender,
                                           kit::Duration now) {
  std::erase_if(partial_, [&](const auto& entry) { return now - entry.second.heard > patience; });
  auto op = WbOp::fromJson(packet);
  if (!op) return std::nullopt;
  op->by = sender;
  auto* const stroke = std::get_if<WbStroke>(&op->what);
  if (!stroke) return op;

  const auto index = kit::integerMember(packet, "k").value_or(0);
  const bool isLast = kit::boolMember(packet, "l").value_or(false);
  if (index == 0 && isLast) return op;
  const Key key{sender, op->id};
  if (index < 0 || index >= mostChunks || stroke->points.size() > chunkPoints ||
      (!partial_.contains(key) && !hasRoomFor(sender)))
    return std::nullopt;

  auto& partial = partial_[key];
  partial.heard = now;
  partial.chunks.try_emplace(static_cast<int>(index), std::exchange(stroke->points, {}));
  if (isLast) partial.count = static_cast<int>(index) + 1;
  partial.op = std::move(*op);
  if (!partial.isComplete()) return std::nullopt;
  for (const auto& [_, points] : partial.chunks)
    std::get<WbStroke>(partial.op.what).points += points;
  return std::move(partial_.extract(key).mapped().op);
}

bool WbChunkAssembler::hasRoomFor(const QString& sender) const {
  return std::ranges::count(partial_, sender, [](const auto& entry) { return entry.first.first; }) <
         strokesUnderWay;
}

void WbChunkAssembler::forget(const QString& sender) {
  std::erase_if(partial_, [&](const auto& entry) { return entry.first.first == sender; });
}

std::optional<WbLivePacket> WbLivePacket::fromJson(const Json& json) {
  if (!isOfKind(json, u"lv")) return std::nullopt;
  auto stroke = readStroke(json);
  const auto id = kit::textMember(json, "id").value_or(QString());
  if (!stroke || id.isEmpty() || id.size() > Limits::idLength) return std::nullopt;
  const auto from =
      std::min<std::int64_t>(kit::integerMember(json, "i").value_or(0), Limits::strokePoints);
  return WbLivePacket{id, std::move(*stroke), from, kit::boolMember(json, "d").value_or(false)};
}

Json WbLivePacket::toJson() const {
  Json json{{"t", "lv"}, {"id", id}};
  writeStroke(stroke, json);
  // The index stands before the points.
  auto points = std::move(json["p"]);
  json.erase("p");
  json["i"] = from;
  json["p"] = std::move(points);
  if (done) json["d"] = true;
  return json;
}

std::optional<WbCursorPacket> WbCursorPacket::fromJson(const Json& json) {
  if (!isOfKind(json, u"cu")) return std::nullopt;
  WbCursorPacket packet{.drawing = kit::boolMember(json, "d").value_or(false)};
  const auto* at = kit::member(json, "p");
  if (!at || !at->is_array() || at->size() < 2) return packet;
  // Two numbers are read as a stroke's points are.
  const auto read = readStroke({{"p", {(*at)[0], (*at)[1]}}});
  if (!read) return std::nullopt;
  packet.at = read->points.first();
  return packet;
}

Json WbCursorPacket::toJson() const {
  Json json{{"t", "cu"}};
  if (at) json["p"] = {at->x(), at->y()};
  if (drawing) json["d"] = true;
  return json;
}

}  // namespace whiteboard

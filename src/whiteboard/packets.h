// How drawing travels between people: finished operations reliably, strokes in chunks; what is
// being drawn and where the pointers are as it happens, and without them nothing is lost.
#pragma once

#include <map>

#include "kit/clock.h"
#include "whiteboard/op.h"

namespace whiteboard {

inline constexpr char committedTopic[] = "wb";
inline constexpr char liveTopic[] = "wb.live";

// The JSON object in a packet.
std::optional<kit::Json> wbDecode(const QByteArray& bytes);

// The packets of an operation, in their order. The media room carries no larger ones.
inline constexpr qsizetype mostPacketBytes = 15'000;
QList<QByteArray> packetsOf(const WbOp& op);

struct WbStrokeChunker {
  // The packets of an operation that holds a stroke, in their order.
  static QList<QByteArray> encode(const WbOp& op);
};

// Puts strokes together again, whatever order their chunks come in.
class WbChunkAssembler {
 public:
  // The operation that is complete with this packet.
  std::optional<WbOp> feed(const kit::Json& packet, const QString& sender, kit::Duration now);
  void forget(const QString& sender);
  void clear() { partial_.clear(); }

 private:
  using Key = std::pair<QString, QString>;  // sender and operation
  struct Partial {
    WbOp op;
    std::map<int, Points> chunks;
    int count = 0;  // known with the last chunk
    kit::Duration heard{};
    bool isComplete() const { return count > 0 && std::ssize(chunks) == count; }
  };
  bool hasRoomFor(const QString& sender) const;

  std::map<Key, Partial> partial_;
};

// The newest points of a stroke in progress.
struct WbLivePacket {
  QString id;
  WbStroke stroke;
  std::int64_t from = 0;  // which point of the stroke the first one is
  bool done = false;

  static std::optional<WbLivePacket> fromJson(const kit::Json& json);
  kit::Json toJson() const;
};

struct WbCursorPacket {
  std::optional<QPointF> at;  // none once the pointer has left the board
  bool drawing = false;

  static std::optional<WbCursorPacket> fromJson(const kit::Json& json);
  kit::Json toJson() const;
};

}  // namespace whiteboard

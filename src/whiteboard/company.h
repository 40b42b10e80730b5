// What the others do on the board at this moment: strokes in progress and pointers.
#pragma once

#include <QMap>

#include "whiteboard/packets.h"

namespace whiteboard {

struct WbRemoteCursor {
  QString identity;
  QString name;  // may be empty
  QPointF at;
  bool drawing = false;
  kit::Duration heard{};
  friend bool operator==(const WbRemoteCursor&, const WbRemoteCursor&) = default;
};

using Previews = QMap<QString, WbOp>;           // by operation
using Cursors = QMap<QString, WbRemoteCursor>;  // by identity

class WbCompany {
 public:
  struct Sender {
    QString identity;
    QString name;
  };

  const Previews& previews() const { return previews_; }
  const Cursors& cursors() const { return cursors_; }

  // Each tells whether something changed.
  bool take(const kit::Json& packet, const Sender& sender, kit::Duration now);
  bool committed(const WbOp& op);
  bool left(const QString& identity);
  // Lets go who was not heard of for a while.
  bool reap(kit::Duration now);
  void clear();

 private:
  bool draw(const WbLivePacket& packet, const Sender& sender, kit::Duration now);
  void removePreviews(const std::function<bool(const WbOp&)>& which);

  Previews previews_;
  Cursors cursors_;
  QMap<QString, std::int64_t> next_;  // the point that each preview goes on with
};

}  // namespace whiteboard

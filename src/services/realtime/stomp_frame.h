// STOMP 1.2 frames as they are written on the realtime channel.
#pragma once

#include <optional>
#include <utility>

#include <QByteArray>
#include <QList>
#include <QString>

namespace services {

struct StompFrame {
  QString command;
  QList<std::pair<QString, QString>> headers;
  QString body;

  // The first header of this name, empty when there is none.
  QString header(QStringView name) const;

  QByteArray toBytes() const;
  // All frames of one message; line feeds between them are heart-beats. None when it is malformed.
  static std::optional<QList<StompFrame>> readAll(const QByteArray& bytes);
};

}  // namespace services

// STOMP frames as they are written on the realtime channel.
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

  // Version 1.0 of the protocol knows no escapes.
  QByteArray toBytes(bool escapes = true) const;
};

// Reads the frames of one connection, which may come in pieces.
class StompReader {
 public:
  // Those that are complete now; line feeds between them are heart-beats. None when something is
  // malformed.
  std::optional<QList<StompFrame>> read(const QByteArray& piece);

  // As the service's greeting has settled it.
  const QString& version() const { return version_; }
  bool escapes() const { return version_ != u"1.0"; }

 private:
  enum class Part { complete, unfinished, malformed };
  Part takeFrame(qsizetype& at, StompFrame& frame) const;
  Part takeHeaders(qsizetype& at, StompFrame& frame) const;
  Part takeBody(qsizetype& at, StompFrame& frame) const;
  std::optional<QString> takeLine(qsizetype& at) const;

  QByteArray unread_;
  QString version_;
};

}  // namespace services

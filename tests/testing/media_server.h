// A media server of the test's own on loopback, with faults on demand.
#pragma once

#include <QJsonArray>
#include <QProcess>
#include <QString>
#include <QUrlQuery>

#include "testing/address.h"

namespace media_test {

class MediaServer {
 public:
  MediaServer();
  ~MediaServer();

  QString url() const { return url_; }
  QString token(const QString& room, const QString& identity, const QString& grants = {});
  // One of the server's controls ("remove", "drop", "mute"...), with options as name and value.
  QByteArray control(const QString& name, const QString& room, const QString& identity,
                     std::initializer_list<std::pair<QString, QString>> options = {});
  QJsonArray state();

 private:
  QProcess process_;
  QString url_;
};

// Why there can be no real media here; empty when there can. The media library is a part of every
// build: where it is missing, the test fails.
std::string whyNoMedia();

}  // namespace media_test

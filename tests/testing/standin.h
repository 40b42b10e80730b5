// A stand-in meeting service of the test's own, on free ports of this machine. While it lives, the
// program's addresses lead there.
//
//   Standin service;
//   service.post(u"/revoke"_s, {{"user", "demo"}, {"code", "SESSION_REVOKED"}});
//
// standin/README.md lists its people and what it can be told to do.
#pragma once

#include <QProcess>

#include "config/env_config.h"
#include "kit/json.h"

namespace testing_kit {

class Standin {
 public:
  Standin();
  ~Standin();
  Standin(const Standin&) = delete;
  Standin& operator=(const Standin&) = delete;

  // Ends the service and starts it again: a fresh world at the same addresses, in which everybody
  // is still signed in.
  void stop();
  void kill();  // without a word to anybody who is connected
  void start();

  // "api", "ws", "media", "web", "google" or "test".
  QString address(std::string_view name) const;

  // The addresses below /test; a refusal throws.
  kit::Json get(const QString& path) { return control("GET", path, {}); }
  kit::Json post(const QString& path, const kit::Json& body = kit::Json::object()) {
    return control("POST", path, body);
  }
  // Fresh people and meetings, no faults, nothing recorded.
  void reset() { post(QStringLiteral("/reset")); }

  // What befalls somebody in the media room of a meeting: "drop" cuts the connection, "reconnect"
  // asks for a new one, "remove" sends out; "permission" takes "publish".
  void inRoom(const QString& event, const QString& meeting, const QString& identity,
              std::initializer_list<std::pair<QString, QString>> options = {});

  // How often a path was called since the start or the last reset ("/auth/refresh").
  int callsTo(const QString& path);
  // The code in the newest e-mail to somebody.
  QString codeSentTo(const QString& email);

 private:
  kit::Json control(const QByteArray& method, const QString& path, const kit::Json& body);
  QString portOf(std::string_view name) const;

  QProcess process_;
  kit::Json addresses_ = kit::Json::object();
  const QString secret_;
  config::EnvConfig before_ = config::EnvConfig::current();
};

}  // namespace testing_kit

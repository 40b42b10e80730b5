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

  // "api", "ws", "media", "web", "google" or "test".
  QString address(std::string_view name) const;

  // The addresses below /test; a refusal throws.
  kit::Json get(const QString& path) { return control("GET", path, {}); }
  kit::Json post(const QString& path, const kit::Json& body = kit::Json::object()) {
    return control("POST", path, body);
  }
  // Fresh people and meetings, no faults, nothing recorded.
  void reset() { post(QStringLiteral("/reset")); }

  // How often a path was called since the start or the last reset ("/auth/refresh").
  int callsTo(const QString& path);
  // The code in the newest e-mail to somebody.
  QString codeSentTo(const QString& email);

 private:
  kit::Json control(const QByteArray& method, const QString& path, const kit::Json& body);

  QProcess process_;
  kit::Json addresses_;
  config::EnvConfig before_ = config::EnvConfig::current();
};

}  // namespace testing_kit

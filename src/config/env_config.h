// The addresses of the services and the build's environment.
#pragma once

#include <QMap>
#include <QString>

namespace config {

// From setting name ("API_BASE_URL") to text; an empty text overrides nothing.
using Overrides = QMap<QString, QString>;

struct EnvConfig {
  QString apiBaseUrl;
  QString wsBaseUrl;
  QString liveKitUrl;
  QString webAppBaseUrl;
  QString legalPagesBaseUrl;    // terms and privacy policy
  QString officeViewerBaseUrl;  // empty: documents open as they are
  QString environment;
  bool enableNetworkLogs = false;

  // The process-wide value: the build's addresses, or those that the environment variables of the
  // same names give.
  static const EnvConfig& current();

  static EnvConfig fromDefines(const Overrides& runtime);

  // Puts another value in place of the current one; for tests, which start services of their own.
  static void replaceCurrent(EnvConfig value);

  QString toString() const;

  friend bool operator==(const EnvConfig&, const EnvConfig&) = default;
};

}  // namespace config

// The device stands in another time zone for the length of a test.
#pragma once

#include <ctime>

#include <QByteArray>

namespace testing_kit {

class DeviceIn {
 public:
  explicit DeviceIn(const char* zone)
      : before_(qgetenv("TZ")), had_(qEnvironmentVariableIsSet("TZ")) {
    qputenv("TZ", zone);
    tzset();
  }
  DeviceIn(const DeviceIn&) = delete;
  DeviceIn& operator=(const DeviceIn&) = delete;
  ~DeviceIn() {
    had_ ? qputenv("TZ", before_) : qunsetenv("TZ");
    tzset();
  }

 private:
  QByteArray before_;
  bool had_;
};

}  // namespace testing_kit

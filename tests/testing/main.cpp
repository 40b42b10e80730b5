#include <gmock/gmock.h>
#include <QApplication>
#include <QStandardPaths>
#include <QTemporaryDir>

int main(int argc, char** argv) {
  testing::InitGoogleMock(&argc, argv);
  // The user's own files and secrets are none of a test's business.
  const QTemporaryDir home;
  qputenv("HOME", home.path().toLocal8Bit());
  QStandardPaths::setTestModeEnabled(true);
  // Nor is a service that somebody has started to try the program: nothing answers here.
  qputenv("API_BASE_URL", "http://127.0.0.1:1/api");
  qputenv("WS_BASE_URL", "ws://127.0.0.1:1/ws");
  const QApplication application(argc, argv);
  return RUN_ALL_TESTS();
}

#include <gmock/gmock.h>
#include <QGuiApplication>
#include <QStandardPaths>
#include <QTemporaryDir>

int main(int argc, char** argv) {
  testing::InitGoogleMock(&argc, argv);
  // The user's own files and secrets are none of a test's business.
  const QTemporaryDir home;
  qputenv("HOME", home.path().toLocal8Bit());
  QStandardPaths::setTestModeEnabled(true);
  const QGuiApplication application(argc, argv);
  return RUN_ALL_TESTS();
}

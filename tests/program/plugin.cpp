// Loaded into the program by its toolkit: runs the tests beside it once its window is there, then
// closes the window. The program ends as it does for everybody, or with 1 when a test has failed.
#include <QGenericPlugin>
#include <QGuiApplication>
#include <QTimer>

#include "program/program.h"

namespace {

class Plugin final : public QGenericPlugin {
  Q_OBJECT
  Q_PLUGIN_METADATA(IID QGenericPluginFactoryInterface_iid FILE "plugin.json")

 public:
  QObject* create(const QString&, const QString&) override {
    auto* const look = new QTimer(this);
    connect(look, &QTimer::timeout, this, [look] {
      if (!program_test::Program::isOpen()) return;
      look->stop();
      testing::InitGoogleMock();
      // With Turkish letters it has looked for "GTEST_FiLTER".
      GTEST_FLAG_SET(filter, qgetenv("GTEST_FILTER").toStdString());
      if (RUN_ALL_TESTS() == 0) {
        program_test::Program().window().close();
      } else {
        QCoreApplication::exit(1);
      }
    });
    look->start(20);
    return look;
  }
};

}  // namespace

#include "plugin.moc"

// The running program as somebody in front of it has it.
#pragma once

#include <QQuickView>

#include "testing/window_driver.h"

namespace program_test {

class Program : public testing_kit::WindowDriver {
 public:
  static bool isOpen();

  Program();

  QString location() const;
  void go(const QString& location) const;
  bool arrivesAt(const QString& location,
                 std::chrono::milliseconds limit = testing_kit::patience) const;
  void signIn(const QString& account) const;

  // A page above all others, without the program's leave.
  std::unique_ptr<QObject> make(const QString& file, const QVariantMap& inputs) const;

  // What the QML engine has complained of since the last call.
  static QStringList complaints();

 private:
  static QQuickView* view();
  std::unique_ptr<QObject> navigator_;
};

}  // namespace program_test

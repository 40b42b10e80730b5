#include "screens.h"

// While an Animator runs, the thread that draws waits for the screen without a pause, and the main
// thread waits for it with every picture. What that does piece by piece then hardly gets on: a file
// that is sent took five times as long.
TEST(Animations, LeaveTheMainThreadFree) {
  static const QRegularExpression animator(QStringLiteral(R"(\b\w*Animator\b)"));
  for (const auto& [name, qml] : screens().asKeyValueRange())
    EXPECT_FALSE(animator.match(qml).hasMatch())
        << name.toStdString() << " has an Animator; take the animation of the same kind";
}

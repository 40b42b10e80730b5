// A program of its own, as this ends one.
#include "platform/desktop/end_request.h"

#include <csignal>
#include <functional>

#include <QCoreApplication>
#include <QTimer>
#include <QWindow>

#include "testing/testing.h"

namespace {

class StayingWindow : public QWindow {
  bool event(QEvent* event) override {
    if (event->type() != QEvent::Close) return QWindow::event(event);
    event->ignore();
    return true;
  }
};

TEST(EndRequest, EndsTheProgramAlsoWhereAWindowAsksFirst) {
  StayingWindow window;
  window.show();
  const platform::EndRequest end;
  const auto sendQuit = [] {
    QEvent event(QEvent::Quit);
    QCoreApplication::sendEvent(qApp, &event);
  };
  for (const std::function<void()>& ask : {std::function([] { raise(SIGTERM); }), {sendQuit}}) {
    QTimer::singleShot(0, &window, ask);
    QTimer::singleShot(testing_kit::patience, &window, [] { QCoreApplication::exit(1); });
    EXPECT_EQ(QCoreApplication::exec(), 0);
  }
}

}  // namespace

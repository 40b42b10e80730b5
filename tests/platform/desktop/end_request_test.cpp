// A program of its own, as this ends one.
#include "platform/desktop/end_request.h"

#include <csignal>
#include <functional>

#include <QCoreApplication>
#include <QTimer>
#include <QWindow>

#include "kit/tasks.h"
#include "testing/testing.h"

namespace {

void sendQuit() {
  QEvent event(QEvent::Quit);
  QCoreApplication::sendEvent(qApp, &event);
}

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
  for (const std::function<void()>& ask : {std::function([] { raise(SIGTERM); }), {sendQuit}}) {
    QTimer::singleShot(0, &window, ask);
    QTimer::singleShot(testing_kit::patience, &window, [] { QCoreApplication::exit(1); });
    EXPECT_EQ(QCoreApplication::exec(), 0);
  }
}

TEST(EndRequest, LeavesAProgramThatOutlivesItsTerminalAlone) {
  std::signal(SIGHUP, SIG_IGN);
  const platform::EndRequest end;
  EXPECT_EQ(std::signal(SIGHUP, SIG_DFL), SIG_IGN);
}

TEST(EndRequest, DoesNotCutTheGoodbyeOff) {
  const platform::EndRequest end;
  const kit::Completer<> said;
  QTimer::singleShot(0, [said] {
    sendQuit();
    kit::postNextTurn([said] { said.complete(); });
  });
  platform::finish([](kit::Completer<> said) -> kit::Task<> { co_await said; }(said));
  EXPECT_TRUE(said.done());
}

}  // namespace

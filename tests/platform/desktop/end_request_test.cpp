// A program of its own, as this ends one.
#include "platform/desktop/end_request.h"

#include <csignal>
#include <functional>

#include <QCoreApplication>
#include <QDBusMessage>
#include <QDBusObjectPath>
#include <QDBusVirtualObject>
#include <QTimer>
#include <QWindow>

#include "kit/tasks.h"
#include "private_bus.h"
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

// GNOME's. It ends the session when its only program agrees.
class EndingSession : public QDBusVirtualObject {
 public:
  explicit EndingSession(const QDBusConnection& bus) : bus_(bus) {
    bus_.registerVirtualObject("/org/gnome/SessionManager", this, QDBusConnection::SubPath);
    bus_.registerService("org.gnome.SessionManager");
  }

 private:
  QString introspect(const QString&) const override { return {}; }
  bool handleMessage(const QDBusMessage& call, const QDBusConnection&) override {
    const QString program = "/org/gnome/SessionManager/Client1";
    const auto tell = [=, this](const char* what) {
      const QString client = "org.gnome.SessionManager.ClientPrivate";
      bus_.send(QDBusMessage::createSignal(program, client, what) << 0u);
    };
    if (call.member() == "RegisterClient") {
      bus_.send(call.createReply(QVariant::fromValue(QDBusObjectPath(program))));
      // Until it listens.
      connect(&question_, &QTimer::timeout, this, [=] { tell("QueryEndSession"); });
      question_.start(10);
    } else if (call.member() == "EndSessionResponse" && call.arguments().value(0).toBool()) {
      tell("EndSession");
    }
    return true;
  }

  QDBusConnection bus_;
  QTimer question_;
};

TEST(EndRequest, EndsTheProgramBeforeTheDesktopIsGone) {
  platform_test::PrivateBus bus;
  EndingSession session(bus.connect("desktop"));
  const platform::EndRequest end(bus.connect("program"));
  QTimer::singleShot(testing_kit::patience, &session, [] { QCoreApplication::exit(1); });
  EXPECT_EQ(QCoreApplication::exec(), 0);
}

}  // namespace

// What a long conversation costs beside a short one: opening the panel, a new message, a page up,
// and five hundred messages that come one after another while its end is shown.
#include <iostream>

#include <QElapsedTimer>
#include <QGuiApplication>
#include <QQmlApplicationEngine>
#include <QQuickItem>
#include <QQuickWindow>

#include "conversation.h"
#include "fake_service/fake_sender.h"
#include "providers/chat/chat_notifier.h"
#include "testing/testing.h"
#include "ui/model/page_model.h"

using namespace Qt::StringLiterals;
using fake_service::FakeSender;

namespace {

double milliseconds(const std::function<void()>& work) {
  QElapsedTimer timer;
  timer.start();
  work();
  return static_cast<double>(timer.nsecsElapsed()) / 1e6;
}

struct Costs {
  double open = 1e9;
  double message = 1e9;
  double scroll = 1e9;
  double flood = 1e9;
};

Costs measure(int length) {
  const auto service = std::make_shared<FakeSender>();
  service->answer = [history = chat_test::conversation(length)](const core::HttpRequest& call) {
    return FakeSender::json(
        200, call.path.endsWith(u"/chat") ? kit::Json{{"messages", history}} : kit::Json::object());
  };
  kit::Container container(FakeSender::overrides(service));
  const auto provider = providers::chatNotifierProvider(u"m1"_s);
  const auto kept = container.keep(provider);
  const auto chat = container.holder(provider);
  testing_kit::waitUntil([&] { return chat->state().messages.size() == length; });

  Costs best;
  for (int round = 0; round < 5; ++round) {
    QQmlApplicationEngine engine;
    ui::provideContainer(engine, container);
    QQuickWindow* window = nullptr;
    best.open = std::min(
        best.open, milliseconds([&] {
          engine.load(QUrl(u"qrc:/qt-project.org/imports/Palvora/ChatTest/ChatWindow.qml"_s));
          window = qobject_cast<QQuickWindow*>(engine.rootObjects().value(0));
          window->grabWindow();
        }));
    for (int i = 0; i < 10; ++i)
      best.message = std::min(best.message, milliseconds([&] {
                                chat->send({.text = u"One more"_s});
                                window->grabWindow();
                              }));
    int left = 500;
    std::function<void()> next = [&] {
      chat->send({.text = u"One of many"_s});
      if (--left > 0) kit::postNextTurn(next);
    };
    best.flood = std::min(best.flood, milliseconds([&] {
                            next();
                            testing_kit::waitUntil([&] { return left == 0; });
                            window->grabWindow();
                          }));
    auto* list = window->findChild<QQuickItem*>(u"messages"_s);
    for (int i = 0; i < 10; ++i)
      best.scroll = std::min(
          best.scroll, milliseconds([&] {
            list->setProperty("contentY", list->property("contentY").toReal() - list->height());
            window->grabWindow();
          }));
  }
  return best;
}

}  // namespace

int main(int argc, char** argv) {
  if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
  // Milliseconds between two pictures: fewer than a screen shows, as this build is slow, too.
  qputenv("QT_QPA_UPDATE_IDLE_TIME", "100");
  QGuiApplication app(argc, argv);
  for (const int length : {100, 10'000}) {
    const auto costs = measure(length);
    std::cout << length << " messages: open " << costs.open << " ms, new message " << costs.message
              << " ms, page up " << costs.scroll << " ms, five hundred at once " << costs.flood
              << " ms\n";
  }
}

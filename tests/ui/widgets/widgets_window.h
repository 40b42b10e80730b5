// Widgets in a real window, driven with the keyboard.
#pragma once

#include <memory>

#include <QQmlApplicationEngine>
#include <QQmlExpression>
#include <QQuickItem>
#include <QQuickWindow>
#include <QTest>

#include "l10n/localization.h"
#include "testing/other_program.h"
#include "testing/window_driver.h"
#include "ui/widgets/unasked.h"

using testing_kit::useAnotherProgram;

class Widgets : public testing::Test {
 protected:
  Widgets() {
    ui::Unasked::clock() = clock;
    useAnotherProgram(false);
  }
  ~Widgets() override { ui::Unasked::clock() = std::make_shared<kit::SystemClock>(); }
  void SetUp() override { l10n::Localization::instance().setChosenLanguage("en"); }

  // A window of the given size whose content is a column with `body`; `log` collects what happened.
  void show(const QByteArray& body, int width = 1000) {
    engine = std::make_unique<QQmlApplicationEngine>();
    engine->loadData(
        "import QtQuick\nimport Palvora.Texts\nimport Palvora.Theme\nimport Palvora.Widgets\n" +
        imports +
        "Window { id: window; visible: true; height: 700; width: " + QByteArray::number(width) +
        "; property var log: []; function note(what) { log = log.concat([String(what)]) }\n"
        "Column { spacing: 8; " +
        body + "}\n AppOverlay {} }");
    ASSERT_FALSE(engine->rootObjects().isEmpty());
    window = qobject_cast<QQuickWindow*>(engine->rootObjects().first());
    window->requestActivate();
    ASSERT_TRUE(QTest::qWaitForWindowActive(window));
  }

  // Does or tells something by the ids of the body.
  QVariant evaluate(const QByteArray& what) const {
    return QQmlExpression(qmlContext(window), window, what).evaluate();
  }

  void press(std::initializer_list<Qt::Key> keys) {
    for (const auto key : keys) {
      QTest::keyClick(window, key);
      testing_kit::deliverEvents();
    }
  }

  QTest::QTouchEventSequence touch() { return QTest::touchEvent(window, screen.get()); }
  void pressAt(QPoint place, bool finger) {
    if (!finger) return testing_kit::clickAt(*window, place);
    touch().press(1, place);
    testing_kit::deliverEvents();
    touch().release(1, place);
  }

  void turnWheel(QPoint place) {
    QWheelEvent event(place, window->mapToGlobal(place), {}, {0, -120}, Qt::NoButton, {},
                      Qt::NoScrollPhase, false);
    QCoreApplication::sendEvent(window, &event);
  }
  double scrolled(const char* name) const {
    return window->findChild<QObject*>(name)->property("contentY").toDouble();
  }

  QStringList log() const {
    return window->property("log").value<QJSValue>().toVariant().toStringList();
  }

  // Until the dialog's way in is over, the focus is where it belongs, and one has seen it.
  void settle() {
    testing_kit::rest();
    clock->advance(std::chrono::seconds(1));
  }

  std::shared_ptr<kit::ManualClock> clock = std::make_shared<kit::ManualClock>();
  const std::unique_ptr<QPointingDevice> screen{QTest::createTouchDevice()};

  // Other modules that the body needs, a line each.
  QByteArray imports;
  std::unique_ptr<QQmlApplicationEngine> engine;
  QQuickWindow* window = nullptr;
};

// palvora-room-bar: the controls of a meeting.
//   palvora-room-bar --language ar                            opens a window
//   palvora-room-bar --click 34,850 --click 700,850 bar.png   clicks there and saves a picture
#include <QCommandLineParser>
#include <QGuiApplication>
#include <QMouseEvent>
#include <QQmlApplicationEngine>
#include <QQuickWindow>

#include "../stage/crowd.h"
#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/room_view/room_view.h"
#include "ui/model/page_model.h"
#include "ui/theme/app_colors.h"

using namespace Qt::StringLiterals;

namespace {

void send(QWindow& window, QEvent::Type type, QPointF at, Qt::MouseButton button) {
  const auto held = type == QEvent::MouseButtonPress ? button : Qt::NoButton;
  QMouseEvent event(type, at, window.mapToGlobal(at), button, held, Qt::NoModifier);
  QGuiApplication::sendEvent(&window, &event);
}

void click(QWindow& window, const QString& place) {
  const QPointF at(place.section(u',', 0, 0).toDouble(), place.section(u',', 1).toDouble());
  send(window, QEvent::MouseMove, at, Qt::NoButton);
  send(window, QEvent::MouseButtonPress, at, Qt::LeftButton);
  send(window, QEvent::MouseButtonRelease, at, Qt::LeftButton);
}

kit::Task<> play(Crowd& crowd, const QCommandLineParser& parser, QQuickWindow& window) {
  const auto clock = crowd.container.read(kit::clockProvider);
  co_await crowd.gather();
  for (const auto& place : parser.values(u"click"_s)) {
    co_await kit::sleep(*clock, std::chrono::milliseconds(700));
    click(window, place);
  }
  if (parser.positionalArguments().isEmpty()) co_return;
  co_await kit::sleep(*clock, std::chrono::milliseconds(900));
  const bool saved = window.grabWindow().save(parser.positionalArguments().first());
  QCoreApplication::exit(saved ? 0 : 1);
}

}  // namespace

int main(int argc, char** argv) {
  QGuiApplication app(argc, argv);
  ui::applyTheme(app);
  QCommandLineParser parser;
  parser.addOptions({{u"people"_s, u"How many are there, with the user."_s, u"number"_s, u"9"_s},
                     {u"language"_s, u"Language of the texts."_s, u"code"_s, u"en"_s},
                     {u"width"_s, u"Width of the window."_s, u"pixels"_s, u"1440"_s},
                     {u"height"_s, u"Height of the window."_s, u"pixels"_s, u"900"_s},
                     {u"click"_s, u"Where to click, one after another."_s, u"x,y"_s}});
  parser.addPositionalArgument(u"file"_s, u"Where the picture goes; none opens a window."_s);
  parser.addHelpOption();
  parser.process(app);
  l10n::Localization::instance().setChosenLanguage(parser.value(u"language"_s));

  const int width = parser.value(u"width"_s).toInt(), height = parser.value(u"height"_s).toInt();
  Crowd crowd({.people = parser.value(u"people"_s).toInt(), .cameras = 0});
  crowd.container.holder(providers::roomViewProvider)->setWide(ui::isWideLayout(width, height));
  QQmlApplicationEngine engine;
  ui::provideContainer(engine, crowd.container);
  engine.setInitialProperties({{u"width"_s, width}, {u"height"_s, height}});
  engine.load(QUrl(u"qrc:/qt-project.org/imports/Palvora/RoomBarWindow/RoomBarWindow.qml"_s));
  if (engine.rootObjects().isEmpty()) return 1;
  kit::spawn(play(crowd, parser, *qobject_cast<QQuickWindow*>(engine.rootObjects().first())),
             u"playing"_s);
  return app.exec();
}

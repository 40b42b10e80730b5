// palvora-stage: the stage of a meeting with made-up people.
//   palvora-stage --people 16 --upright --names arabic --language ar      opens a window
//   palvora-stage --room                                                  the whole page
//   palvora-stage --people 30 --speaker --speaking 3 stage.png            saves a picture
#include <QCommandLineParser>
#include <QGuiApplication>
#include <QQmlApplicationEngine>
#include <QQuickWindow>

#include "crowd.h"
#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/choices/switches.h"
#include "providers/room_session/hand_raise.h"
#include "providers/room_view/room_view.h"
#include "providers/room_view/view_prefs.h"
#include "providers/shared_media/shared_media_controller.h"
#include "ui/model/page_model.h"
#include "ui/theme/app_colors.h"

using namespace Qt::StringLiterals;

namespace {

Crowd::Options crowdFor(const QCommandLineParser& parser) {
  const QString names = parser.value(u"names"_s);
  return {.people = parser.value(u"people"_s).toInt(),
          .cameras = parser.value(u"cameras"_s).toInt(),
          .someUpright = parser.isSet(u"upright"_s),
          .names = names == u"long"     ? Crowd::Names::lengthy
                   : names == u"arabic" ? Crowd::Names::arabic
                                        : Crowd::Names::plain,
          .pace = parser.value(u"pace"_s).toInt(),
          .joins = !parser.isSet(u"room"_s)};
}

QList<int> numbers(const QString& list) {
  QList<int> result;
  for (const auto& one : list.split(u',', Qt::SkipEmptyParts)) result += one.toInt();
  return result;
}

void arrangeMeeting(Crowd& crowd, const QCommandLineParser& parser) {
  const auto view = crowd.container.holder(providers::roomViewProvider);
  view->setWide(
      ui::isWideLayout(parser.value(u"width"_s).toInt(), parser.value(u"height"_s).toInt() + 140));
  if (parser.isSet(u"speaker"_s)) view->toggleMode();
  const auto prefs = crowd.container.holder(providers::roomViewPrefsProvider);
  for (const int one : numbers(parser.value(u"pinned"_s))) prefs->togglePin(Crowd::identity(one));
  QSet<QString> hands;
  for (const int one : numbers(parser.value(u"hands"_s))) hands += Crowd::identity(one);
  crowd.container.set(providers::raisedHandsProvider, hands);
  if (parser.isSet(u"fullscreen"_s))
    crowd.container.holder(providers::screenSharePrefsProvider)
        ->set(&providers::ScreenSharePrefs::enterFullscreenOnView, true);
  crowd.speak(numbers(parser.value(u"speaking"_s)));
  if (parser.isSet(u"video"_s))
    crowd.container.holder(providers::sharedMediaNotifierProvider(u"m1"_s))
        ->onSession({.provider = u"file"_s,
                     .sourceId = u"film"_s,
                     .title = parser.value(u"video"_s),
                     .state = u"playing"_s,
                     .controllerChatId = u"u:1"_s});
  if (parser.isSet(u"share"_s)) crowd.shareScreen(parser.value(u"share"_s).toInt());
}

kit::Task<> open(Crowd& crowd, const QCommandLineParser& parser) {
  co_await crowd.gather();
  arrangeMeeting(crowd, parser);
}

}  // namespace

int main(int argc, char** argv) {
  QGuiApplication app(argc, argv);
  ui::applyTheme(app);
  QCommandLineParser parser;
  parser.addOptions({{u"people"_s, u"How many are there, with the user."_s, u"number"_s, u"9"_s},
                     {u"cameras"_s, u"How many have a camera."_s, u"number"_s, u"99"_s},
                     {u"pace"_s, u"Pictures a second of each camera."_s, u"number"_s, u"4"_s},
                     {u"upright"_s, u"Some cameras stand on their side."_s},
                     {u"names"_s, u"plain, long or arabic."_s, u"kind"_s},
                     {u"language"_s, u"Language of the texts."_s, u"code"_s, u"en"_s},
                     {u"width"_s, u"Width of the stage."_s, u"pixels"_s, u"1440"_s},
                     {u"height"_s, u"Height of the stage."_s, u"pixels"_s, u"760"_s},
                     {u"speaker"_s, u"The speaker view."_s},
                     {u"speaking"_s, u"Who speaks."_s, u"numbers"_s},
                     {u"pinned"_s, u"Who is pinned."_s, u"numbers"_s},
                     {u"hands"_s, u"Whose hand is raised."_s, u"numbers"_s},
                     {u"fullscreen"_s, u"Shared screens open without anything around them."_s},
                     {u"room"_s, u"With everything around the stage."_s},
                     {u"video"_s, u"A video that all watch together."_s, u"title"_s},
                     {u"share"_s, u"Who shares a screen."_s, u"number"_s}});
  parser.addPositionalArgument(u"file"_s, u"Where the picture goes; none opens a window."_s);
  parser.addHelpOption();
  parser.process(app);
  l10n::Localization::instance().setChosenLanguage(parser.value(u"language"_s));

  Crowd crowd(crowdFor(parser));
  QQmlApplicationEngine engine;
  ui::provideContainer(engine, crowd.container);
  engine.setInitialProperties({{u"width"_s, parser.value(u"width"_s).toInt()},
                               {u"height"_s, parser.value(u"height"_s).toInt()}});
  engine.load(QUrl(u"qrc:/qt-project.org/imports/Palvora/%1Window.qml"_s.arg(
      parser.isSet(u"room"_s) ? u"StageRoom/Room"_s : u"Stage/Stage"_s)));
  if (engine.rootObjects().isEmpty()) return 1;
  kit::spawn(open(crowd, parser), u"opening the meeting"_s);

  if (!parser.positionalArguments().isEmpty())
    QTimer::singleShot(2500, &app, [&] {
      auto* const window = qobject_cast<QQuickWindow*>(engine.rootObjects().first());
      app.exit(window->grabWindow().save(parser.positionalArguments().first()) ? 0 : 1);
    });
  return app.exec();
}

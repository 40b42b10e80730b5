// palvora-widgets: every widget in all its states.
//   palvora-widgets [--part controls|lists|forms|pickers] [--language ar] [--theme light|dark|both]
//                   [--width 1600] [--height 900]
//                   [--show name] [--screenshot file.png]
#include <QCommandLineParser>
#include <QGuiApplication>
#include <QQmlApplicationEngine>
#include <QQuickWindow>
#include <QTimer>

#include "l10n/localization.h"
#include "ui/theme/app_colors.h"

// Returns 1 when the page cannot be loaded or the screenshot cannot be saved, so that a script can
// tell.
int main(int argc, char** argv) {
  QGuiApplication app(argc, argv);
  ui::applyTheme(app);

  QCommandLineParser parser;
  parser.addOptions({{"part", "Which of them: controls, lists, forms or pickers.", "name", "controls"},
                     {"language", "Language of the texts.", "code", "en"},
                     {"theme", "Light, dark or both, side by side.", "name", "both"},
                     {"width", "Width of the window.", "pixels", "1600"},
                     {"height", "Height of the window.", "pixels", "900"},
                     {"scroll", "How far down to begin.", "pixels", "0"},
                     {"show", "What to open at start.", "name"},
                     {"screenshot", "Save a picture and quit.", "file"}});
  parser.addHelpOption();
  // Ends the program itself after --help or an unknown option, so nothing below runs then.
  parser.process(app);
  // Chosen before the page is loaded, so its texts are in this language from the start.
  l10n::Localization::instance().setChosenLanguage(parser.value("language"));

  QQmlApplicationEngine engine;
  // Has to come before load, as the values are set while the root object is made. A width that is
  // no number becomes 0.
  engine.setInitialProperties({{"part", parser.value("part")},
                               {"theme", parser.value("theme")},
                               {"width", parser.value("width").toInt()},
                               {"height", parser.value("height").toInt()},
                               {"scroll", parser.value("scroll").toInt()},
                               {"show", parser.value("show")}});
  engine.load(QUrl("qrc:/qt-project.org/imports/Palvora/Showcase/Showcase.qml"));
  // A failed load shows only in the missing root object; without this the program would run on
  // with no window.
  if (engine.rootObjects().isEmpty()) return 1;

  if (parser.isSet("screenshot")) {
    auto* window = qobject_cast<QQuickWindow*>(engine.rootObjects().first());
    // The delay lets the page settle, as the grab takes what is there at that moment. The
    // references stay valid because main is still inside exec.
    QTimer::singleShot(1200, window, [&, window] {
      const bool saved = window->grabWindow().save(parser.value("screenshot"));
      app.exit(saved ? 0 : 1);
    });
  }
  return app.exec();
}

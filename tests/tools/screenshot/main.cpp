// palvora-shot: a picture of any page.
//   palvora-shot --location /login --language ar --width 420 --height 800 login.png
//   palvora-shot --signed-in demo@example.com:palvora1 --location /profile profile.png
//   palvora-shot --closed-too --location /plan-subscription plans.png
// The service is the one that API_BASE_URL and WS_BASE_URL name; without one, pages show what they
// know by themselves.
#include <QApplication>
#include <QCommandLineParser>
#include <QQmlApplicationEngine>
#include <QQuickWindow>
#include <QTemporaryDir>
#include <QTimer>

#include "kit/tasks.h"
#include "providers/account/auth_notifier.h"
#include "providers/app/app_router.h"
#include "services/media/media_client_provider.h"
#include "storage/storage_service.h"
#include "ui/model/page_model.h"
#include "ui/theme/app_colors.h"

using namespace Qt::StringLiterals;

namespace {

kit::Task<> open(kit::Container& container, QString account, QString location) {
  const auto state = [&] { return container.read(providers::authNotifierProvider); };
  const auto router = container.read(providers::appRouterProvider);
  while (state().isInitial() || state().isLoading()) co_await kit::nextTurn();
  if (!account.isEmpty())
    co_await container.holder(providers::authNotifierProvider)
        ->login(account.section(u':', 0, 0), account.section(u':', 1));
  router->go(location);
}

// "tab,type:hello,return,click:200x300" — keys and presses, one after the other.
void play(QQuickWindow& window, const QString& script) {
  const auto press = [&](int key, const QString& text) {
    for (const auto type : {QEvent::KeyPress, QEvent::KeyRelease})
      QCoreApplication::postEvent(&window, new QKeyEvent(type, key, Qt::NoModifier, text));
  };
  static ulong time = 0;
  for (const auto& step : script.split(u',', Qt::SkipEmptyParts)) {
    if (step == u"tab") press(Qt::Key_Tab, u"\t"_s);
    if (step == u"return") press(Qt::Key_Return, u"\r"_s);
    if (step.startsWith(u"type:"))
      for (const QChar c : step.sliced(5)) press(0, c);
    if (step.startsWith(u"click:")) {
      const QPointF at(step.sliced(6).section(u'x', 0, 0).toInt(), step.section(u'x', -1).toInt());
      time += 1000;  // Clicks at one time would be a double click.
      for (const auto type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) {
        auto* event = new QMouseEvent(
            type, at, at, Qt::LeftButton,
            type == QEvent::MouseButtonPress ? Qt::LeftButton : Qt::NoButton, Qt::NoModifier);
        event->setTimestamp(time);
        QCoreApplication::postEvent(&window, event);
      }
    }
  }
}

}  // namespace

int main(int argc, char** argv) {
  if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
  // The user's own settings and sign-in stay out of the picture.
  const QTemporaryDir home;
  qputenv("HOME", home.path().toLocal8Bit());
  qputenv("XDG_CONFIG_HOME", home.path().toLocal8Bit());
  QApplication app(argc, argv);
  app.setApplicationVersion("1.0.0");
  ui::applyTheme(app);

  QCommandLineParser parser;
  parser.addOptions({{"location", "The page to show.", "location", "/login"},
                     {"language", "Language of the texts.", "code", "en"},
                     {"width", "Width of the window.", "pixels", "1280"},
                     {"height", "Height of the window.", "pixels", "800"},
                     {"dark", "In the dark theme."},
                     {"signed-in", "Sign in first.", "name:password"},
                     {"closed-too", "Open also the pages that the program keeps closed."},
                     {"test-devices", "A moving test picture and a tone in place of real devices."},
                     {"do", "Keys and presses: tab,type:hello,return,click:200x300", "steps"},
                     {"wait", "Time for the page to come to rest.", "milliseconds", "900"}});
  parser.addPositionalArgument("file", "Where the picture goes.");
  parser.addHelpOption();
  parser.process(app);
  if (parser.positionalArguments().size() != 1) parser.showHelp(1);

  const auto storage = services::StorageService::inMemory();
  storage->setString("locale_code", parser.value("language"));
  std::vector overrides{
      kit::overrideWith(services::storageServiceProvider, [&](kit::Ref) { return storage; })};
  if (parser.isSet("test-devices"))
    overrides.push_back(kit::overrideWith(services::mediaClientProvider, [](kit::Ref) {
      return media::createMediaClient(media::DeviceSet::synthetic);
    }));
  if (parser.isSet("closed-too"))
    overrides.push_back(kit::overrideWith(
        providers::appRouterProvider, [](kit::Ref) { return std::make_shared<router::Router>(); }));
  kit::Container container(overrides);
  QQmlApplicationEngine engine;
  ui::provideContainer(engine, container);
  engine.setInitialProperties({{"width", parser.value("width").toInt()},
                               {"height", parser.value("height").toInt()},
                               {"dark", parser.isSet("dark")}});
  engine.load(QUrl("qrc:/qt-project.org/imports/Palvora/Shot/PageWindow.qml"));
  if (engine.rootObjects().isEmpty()) return 1;
  auto* window = qobject_cast<QQuickWindow*>(engine.rootObjects().first());
  window->requestActivate();
  kit::spawn(open(container, parser.value("signed-in"), parser.value("location")), "opening");

  const int wait = parser.value("wait").toInt();
  // The page answers each step before the next one.
  constexpr int pause = 400;
  const auto steps = parser.value("do").split(u',', Qt::SkipEmptyParts);
  for (int i = 0; i < steps.size(); ++i)
    QTimer::singleShot(wait + i * pause, window,
                       [window, step = steps[i]] { play(*window, step); });
  const int end = steps.isEmpty() ? wait : 2 * wait + static_cast<int>(steps.size()) * pause;
  QTimer::singleShot(end, window, [&] {
    app.exit(window->grabWindow().save(parser.positionalArguments().first()) ? 0 : 1);
  });
  return app.exec();
}

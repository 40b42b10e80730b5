// The program `palvora`: one instance a user. A second start hands its link to the first and ends;
// on another display, or when that one only asks for an update, it takes the place of the first.
#include <algorithm>
#include <cstring>
#include <utility>
#include <vector>

#include <QApplication>
#include <QClipboard>
#include <QDir>
#include <QIcon>
#include <QQmlEngine>
#include <QQuickWindow>
#include <QThreadPool>

#include "host/application.h"
#include "host/deep_links.h"
#include "host/graphics.h"
#include "host/main_window.h"
#include "host/media_plugins.h"
#include "kit/clock.h"
#include "kit/log.h"
#include "media/qt_multimedia.h"
#include "platform/desktop/end_request.h"
#include "platform/desktop/letter_keys.h"
#include "platform/desktop/link_handler.h"
#include "platform/desktop/single_instance.h"
#include "platform/desktop/window_control.h"
#include "platform/desktop/x11.h"
#include "platform/memory.h"

using namespace Qt::StringLiterals;

namespace {

QStringList argumentsOf(int count, char** values) {
  QStringList arguments;
  for (int i = 1; i < count; ++i) arguments += QString::fromUtf8(values[i]);
  return arguments;
}

QString firstLink(const QStringList& arguments) {
  const auto link = std::ranges::find_if(
      arguments, [](const QString& argument) { return argument.contains("://"_L1); });
  return link == arguments.end() ? QString() : *link;
}

// Every account on this computer may read what a program was started with, as long as it runs, and
// links hold passcodes and tickets: the arguments move to memory that is this program's alone.
void hideArguments(int count, char** values) {
  for (int i = 1; i < count; ++i) {
    char* const readable = std::exchange(values[i], strdup(values[i]));
    std::memset(readable, 0, std::strlen(readable));
  }
}

// In doubt it is not. A desktop's service that opens links for other programs may name another
// display than its user's: a link opens where somebody was last.
bool isOnAnotherDisplay(const platform::SecondStart& start) {
  const auto here = platform::localX11Display();
  if (here.name.isEmpty() || start.display.isEmpty() || start.display == here.name) return false;
  if (start.link.isEmpty()) return true;
  // Where nobody knows, somebody may have been there until the click that this start comes from.
  const kit::Duration click = kit::SystemClock().monotonic() - std::chrono::seconds(5);
  const auto orClick = [&](kit::Duration use) { return use.count() > 0 ? use : click; };
  return orClick(start.lastUse) >= orClick(here.lastUse);
}

int runFirst(platform::SingleInstance& instance, int& count, char** values) {
  // The toolkit takes arguments of its own out of the list; the application gets them all.
  const QStringList arguments = argumentsOf(count, values);
  std::vector<char*> allValues(values, values + count + 1);
  QQuickWindow::setGraphicsApi(QSGRendererInterface::OpenGL);
  // Left over from old advice for remote displays: what those draw themselves is too old.
  qunsetenv("LIBGL_ALWAYS_INDIRECT");
  // The graphics driver keeps shaders in a mapped file. On a full disk that ends the program with a
  // signal, and the first frame comes as soon without it.
  qputenv("MESA_SHADER_CACHE_DISABLE", "true");
  platform::answerThisStart();
  QApplication program(count, values);
  // Only the file window is made of widgets. It is the same on every desktop, whatever
  // QT_STYLE_OVERRIDE says.
  QApplication::setStyle(u"Fusion"_s);
  program.setApplicationName(u"palvora"_s);
  program.setApplicationVersion(QStringLiteral(PALVORA_VERSION));
  program.setApplicationDisplayName(u"Palvora"_s);
  program.setDesktopFileName(platform::launcherName());
  program.setQuitOnLastWindowClosed(false);
  // Whenever another program copies, each text field would ask it for what can be pasted, and wait
  // 5 s for one that hangs. Nobody here wants to know before he pastes.
  QGuiApplication::clipboard()->blockSignals(true);
  platform::askX11ForHeldKeys();
  const platform::LetterKeys letterKeys;
  host::Graphics graphics(allValues.data());

  host::MethodChannels channels;
  host::DeepLinks links(channels.host);
  const auto tracks = std::make_shared<media::TrackDirectory>();
  const host::MediaPlugins mediaPlugins(channels.host, tracks);
  QQmlEngine engine;
  auto application =
      host::startApplication({arguments, channels.application, engine,
                              platform::usualWindowSize(*program.primaryScreen()), tracks});
  graphics.finishLoading();
  host::MainWindow window(engine);
  QObject::connect(&window, &host::MainWindow::closed, &program, &QCoreApplication::quit);
  const platform::EndRequest end;
  QObject::connect(&window, &host::MainWindow::firstFrameShown, &program, [] {
    kit::logInfo(u"[host] first frame"_s);
    // What the first frame need not wait for.
    QGuiApplication::setWindowIcon(QIcon(u":/palvora/palvora.svg"_s));
    platform::registerLinkHandler();
    QThreadPool::globalInstance()->start(media::prepareQtMultimedia);
  });
  instance.listen([&](const platform::SecondStart& start) {
    if (isOnAnotherDisplay(start)) {
      // Its user has gone there. No window is asked whether it may close: nobody is here to answer.
      QCoreApplication::exit();
      return false;
    }
    // The later one may be the version that this one asks for.
    if (application->isOutdated() && window.close()) return false;
    links.deliver(start.link);
    platform::bringToFront(window, start.activationToken);
    return true;
  });

  application->moveInto(window);
  const int result = program.exec();
  window.hide();
  // A recording may take a while to finish; somebody who starts the program now gets a new window.
  instance.release();
  window.setSource({});
  application.reset();
  return result;
}

}  // namespace

int main(int count, char** values) {
  hideArguments(count, values);
  // GLib looks for libraries in the current folder, too, where somebody else may have put them.
  QDir::setCurrent(QDir::rootPath());
  platform::shareMemoryAmongThreads();
  platform::SingleInstance instance(u"palvora"_s);
  if (!instance.isFirst()) {
    const auto [display, lastUse] = platform::localX11Display();
    instance.handOver({firstLink(argumentsOf(count, values)),
                       platform::activationTokenOfThisStart(), display, lastUse});
  }
  return instance.isFirst() ? runFirst(instance, count, values) : 0;
}

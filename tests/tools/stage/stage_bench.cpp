// stage_bench: what the stage costs beside the videos on it. In one run it measures the processor
// time of nine bare videos, and of the stage with 9, 49 and 200 people of whom it shows nine.
#include <cstdio>
#include <ctime>

#include <QGuiApplication>
#include <QQmlApplicationEngine>
#include <QQuickWindow>

#include "crowd.h"
#include "kit/tasks.h"
#include "media/video_item/video_view.h"
#include "providers/signals/display_prefs.h"
#include "ui/model/page_model.h"
#include "ui/room_layout/gallery.h"
#include "ui/theme/app_colors.h"

using namespace Qt::StringLiterals;

namespace {

constexpr QSizeF size(1440, 760);
constexpr int seconds = 6;

void run(int milliseconds) {
  QEventLoop loop;
  QTimer::singleShot(milliseconds, &loop, &QEventLoop::quit);
  loop.exec();
}

struct Cost {
  double perFrame;  // milliseconds of all processors; a busy computer only draws fewer frames
  double frames;    // a second
};

// While people take turns speaking.
Cost measure(Crowd& crowd, const char* window, QVariantMap properties) {
  QQmlApplicationEngine engine;
  ui::provideContainer(engine, crowd.container);
  properties.insert({{u"width"_s, size.width()}, {u"height"_s, size.height()}});
  engine.setInitialProperties(properties);
  engine.load(
      QUrl(u"qrc:/qt-project.org/imports/Palvora/Stage/%1.qml"_s.arg(QLatin1String(window))));
  run(2500);

  QTimer talk;
  int turn = 0;
  QObject::connect(&talk, &QTimer::timeout, &talk, [&] { crowd.speak({1 + ++turn % 8}); });
  talk.start(700);
  int frames = 0;
  QObject::connect(qobject_cast<QQuickWindow*>(engine.rootObjects().first()),
                   &QQuickWindow::frameSwapped, &talk, [&] { ++frames; });
  const std::clock_t start = std::clock();
  run(1000 * seconds);
  const double spent = 1000.0 * (std::clock() - start) / CLOCKS_PER_SEC;
  return {spent / std::max(frames, 1), static_cast<double>(frames) / seconds};
}

QVariantList videosOf(const Crowd& crowd) {
  QVariantList videos;
  const auto areas = room_layout::packedGallery(9, 9, size - QSizeF(32, 22));
  for (const auto& person : crowd.client->room->remoteParticipants())
    for (const auto& one : person.publications)
      if (one.track && one.kind == media::TrackKind::video && videos.size() < areas.size())
        videos += QVariantMap{{u"area"_s, areas[videos.size()]},
                              {u"source"_s, QVariant::fromValue(media::VideoSource(one.track))}};
  return videos;
}

void print(const char* what, int people, const Cost& cost, const Cost& bare) {
  const auto share = [](const Cost& one) { return one.perFrame * one.frames / 10; };
  std::printf(
      "%s %3d   %6.2f ms a frame, %.2f times   %4.1f frames/s   %4.1f%% of a processor, %.2f "
      "times\n",
      what, people, cost.perFrame, cost.perFrame / bare.perFrame, cost.frames, share(cost),
      share(cost) / share(bare));
  std::fflush(stdout);
}

}  // namespace

int main(int argc, char** argv) {
  QGuiApplication app(argc, argv);
  app.setQuitOnLastWindowClosed(false);
  ui::applyTheme(app);
  std::optional<Cost> bare;
  for (const int people : {10, 49, 200}) {
    Crowd crowd({.people = people, .pace = 25});
    // The page is full of cameras: the user has none.
    crowd.container.holder(providers::roomViewPrefsProvider)->toggleHideSelfView();
    kit::spawn(crowd.gather(), u"opening the meeting"_s);
    run(500);
    const Cost stage = measure(crowd, "StageWindow", {});
    if (!bare) {
      bare = measure(crowd, "BareViews", {{u"videos"_s, videosOf(crowd)}});
      print("bare videos       ", 9, *bare, *bare);
    }
    print("stage, people     ", people, stage, *bare);
  }
}

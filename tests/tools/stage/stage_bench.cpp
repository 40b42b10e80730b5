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

// Milliseconds of all processors for a second of the meeting, while people take turns speaking.
double measure(Crowd& crowd, const char* window, QVariantMap properties) {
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
  const std::clock_t start = std::clock();
  run(1000 * seconds);
  return 1000.0 * (std::clock() - start) / CLOCKS_PER_SEC / seconds;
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

}  // namespace

int main(int argc, char** argv) {
  QGuiApplication app(argc, argv);
  app.setQuitOnLastWindowClosed(false);
  ui::applyTheme(app);
  double bare = 0;
  for (const int people : {10, 49, 200}) {
    Crowd crowd({.people = people, .pace = 25});
    kit::spawn(crowd.gather(), u"opening the meeting"_s);
    run(500);
    const double stage = measure(crowd, "StageWindow", {});
    if (bare == 0) {
      bare = measure(crowd, "BareViews", {{u"videos"_s, videosOf(crowd)}});
      std::printf("%-28s %6.0f ms/s\n", "bare videos", bare);
    }
    std::printf("stage with %3d people        %6.0f ms/s   %.2f times\n", people, stage,
                stage / bare);
    std::fflush(stdout);
  }
}

// stage_bench: what a meeting's screen costs beside the videos on it. It measures the processor
// time of the stage and of the whole room page with 10, 49 and 200 people of whom nine are shown,
// and each time that of nine bare videos at the same places with the same pictures.
//   stage_bench 5 room      measures each pair of the room page five times; the middle one counts
#include <algorithm>
#include <cstdio>
#include <ctime>

#include <QGuiApplication>
#include <QQmlApplicationEngine>
#include <QQuickWindow>

#include "crowd.h"
#include "kit/tasks.h"
#include "media/video_item/video_view.h"
#include "providers/room_view/view_prefs.h"
#include "ui/model/page_model.h"
#include "ui/theme/app_colors.h"

using namespace Qt::StringLiterals;

namespace {

constexpr int shown = 9;
constexpr int seconds = 4;

void run(int milliseconds) {
  QEventLoop loop;
  QTimer::singleShot(milliseconds, &loop, &QEventLoop::quit);
  loop.exec();
}

struct Subject {
  const char* name;
  QString window;
  QSize size;
  bool joins;  // by itself
};

// Of all processors, in milliseconds. A busy computer loses pictures of the cameras, so that only
// the time for one round of them can be compared.
struct Cost {
  double perPicture;
  double perFrame;
  double frames;  // a second
};

using Videos = QList<media::VideoView*>;

void collectVideos(QQuickItem* item, Videos& videos) {
  if (!item->isVisible()) return;
  if (auto* const video = qobject_cast<media::VideoView*>(item); video && video->hasPicture())
    videos += video;
  for (auto* const child : item->childItems()) collectVideos(child, videos);
}

class Meeting {
 public:
  Meeting(int people, bool joins) : crowd({.people = people, .pace = 25, .joins = joins}) {
    kit::spawn(crowd.gather(), u"opening the meeting"_s);
  }

  void open(const QString& window, QSize size, QVariantMap properties = {}) {
    ui::provideContainer(engine_, crowd.container);
    properties.insert({{u"width"_s, size.width()}, {u"height"_s, size.height()}});
    engine_.setInitialProperties(properties);
    engine_.load(QUrl(u"qrc:/qt-project.org/imports/Palvora/%1Window.qml"_s.arg(window)));
    run(500);
    // The page is full of cameras: the user has none.
    crowd.container.holder(providers::roomViewPrefsProvider)->toggleHideSelfView();
    run(2000);
    window_ = qobject_cast<QQuickWindow*>(engine_.rootObjects().first());
  }

  Videos videos() const {
    Videos videos;
    collectVideos(window_->contentItem(), videos);
    if (videos.size() != shown) qFatal("%d videos are shown", static_cast<int>(videos.size()));
    return videos;
  }

  // While people take turns speaking.
  Cost measure() {
    QTimer talk;
    int turn = 0;
    QObject::connect(&talk, &QTimer::timeout, &talk, [&] { crowd.speak({1 + ++turn % 8}); });
    talk.start(700);
    int frames = 0;
    QObject::connect(window_, &QQuickWindow::frameSwapped, &talk, [&] { ++frames; });
    int pictures = 0;
    const auto tap = videos().first()->source().track()->pictures().listen(
        [&](const media::VideoFrame&) { ++pictures; });
    const std::clock_t start = std::clock();
    run(1000 * seconds);
    const double spent = 1000.0 * (std::clock() - start) / CLOCKS_PER_SEC;
    return {spent / pictures, spent / frames, static_cast<double>(frames) / seconds};
  }

  Crowd crowd;

 private:
  QQmlApplicationEngine engine_;
  QQuickWindow* window_ = nullptr;
};

struct Pair {
  Cost page, bare;
  double ratio() const { return page.perPicture / bare.perPicture; }
};

Cost measureBare(const QList<QRectF>& places, QSize size) {
  Meeting meeting(shown + 1, true);
  run(500);
  auto& room = *meeting.crowd.client->room;
  for (int i = 1; i <= shown; ++i) room.setSubscribed(u"camera-%1"_s.arg(i), true);
  run(100);
  QVariantList videos;
  for (const auto& person : room.remoteParticipants())
    for (const auto& one : person.publications)
      if (one.track && one.kind == media::TrackKind::video)
        videos += QVariantMap{{u"area"_s, places[videos.size()]},
                              {u"source"_s, QVariant::fromValue(media::VideoSource(one.track))}};
  meeting.open(u"Stage/Bare"_s, size, {{u"videos"_s, videos}});
  return meeting.measure();
}

Pair measurePair(const Subject& subject, int people) {
  Pair pair;
  QList<QRectF> places;
  {
    Meeting meeting(people, subject.joins);
    meeting.open(subject.window, subject.size);
    for (const auto* const video : meeting.videos())
      places += video->mapRectToScene(video->boundingRect());
    pair.page = meeting.measure();
  }
  pair.bare = measureBare(places, subject.size);
  return pair;
}

void compare(const Subject& subject, int people, int rounds) {
  QList<Pair> pairs;
  for (int i = 0; i < rounds; ++i) pairs += measurePair(subject, people);
  std::ranges::sort(pairs, {}, &Pair::ratio);
  const auto& [page, bare] = pairs[rounds / 2];
  std::printf(
      "%-5s %3d people   %.2f times (%.2f to %.2f)   %5.1f ms, bare %5.1f ms a picture   "
      "%.2f times a frame   %4.1f frames/s, bare %4.1f\n",
      subject.name, people, pairs[rounds / 2].ratio(), pairs.first().ratio(), pairs.last().ratio(),
      page.perPicture, bare.perPicture, page.perFrame / bare.perFrame, page.frames, bare.frames);
  std::fflush(stdout);
}

}  // namespace

int main(int argc, char** argv) {
  QGuiApplication app(argc, argv);
  app.setQuitOnLastWindowClosed(false);
  ui::applyTheme(app);
  const int rounds = argc > 1 ? std::max(1, atoi(argv[1])) : 3;
  const QString only = argc > 2 ? QString::fromLocal8Bit(argv[2]) : QString();
  for (const Subject& subject : {Subject{"stage", u"Stage/Stage"_s, {1440, 760}, true},
                                 Subject{"room", u"StageRoom/Room"_s, {1440, 900}, false}})
    for (const int people : {10, 49, 200})
      if (only.isEmpty() || only == QLatin1String(subject.name)) compare(subject, people, rounds);
}

// Two people watch a video together: real pages, a real film, the stand-in service.
#include <QFileDialog>

#include "providers/realtime/websocket_provider.h"
#include "providers/rights/own_place.h"
#include "providers/room_session/meeting_channel.h"
#include "providers/room_session/person.h"
#include "providers/shared_media/shared_media_controller.h"
#include "providers/whiteboard/whiteboard_controller.h"
#include "ui/pages/auth/page_driver.h"
#include "ui/pages/shared_media/web_video_model.h"
#include "ui/room/bar/share_video_model.h"

using namespace room_test;

namespace {

// Before the application is made. The sandbox refuses to work for root, as tests often run.
const bool isPrepared = [] {
  QCoreApplication::setAttribute(Qt::AA_ShareOpenGLContexts);
  return qputenv("QTWEBENGINE_DISABLE_SANDBOX", "1");
}();

class Viewer : public Person {
 public:
  void watch(const QString& meeting) {
    await(openMeetingChannel(container, meeting));
    provider.emplace(sharedMediaNotifierProvider(meeting));
    watched = container.keep(*provider);
    media = container.holder(*provider);
    screen = std::make_unique<PageDriver>(container, QSize(900, 480), u"MediaWindow/StageWindow"_s);
    screen->window().setProperty("meetingId", meeting);
  }
  SharedMediaState now() const { return container.read(*provider); }
  template <typename T>
  T* find(QObject* in = nullptr) const {
    if (!in) in = &screen->window();
    if (auto* found = qobject_cast<T*>(in)) return found;
    QObjectList children = in->children();
    if (auto* item = qobject_cast<QQuickItem*>(in))
      for (auto* child : item->childItems()) children += child;
    if (auto* window = qobject_cast<QQuickWindow*>(in)) children += window->contentItem();
    for (auto* child : children)
      if (auto* found = find<T>(child)) return found;
    return nullptr;
  }
  ui::SharedPlayer* player() const { return find<ui::SharedPlayer>(); }
  bool plays() const { return player() && player()->playerState() == ui::SharedPlayer::Playing; }
  const QQuickItem& picture() const { return *qobject_cast<const QQuickItem*>(player()->parent()); }
  void press() const { screen->clickOn(picture()); }
  void pressTwice() const {
    const QPointF middle(picture().width() / 2, picture().height() / 2);
    QTest::mouseDClick(&screen->window(), Qt::LeftButton, {},
                       picture().mapToScene(middle).toPoint());
  }

  // For the failures of tests.
  friend std::ostream& operator<<(std::ostream& out, const Viewer& viewer) {
    const auto* const player = viewer.player();
    if (!player) return out << "has no player";
    return out << "state " << player->playerState() << " at " << player->positionMs() << " ms";
  }

  std::optional<kit::NotifierProvider<SharedMediaController>> provider;
  kit::Subscription watched;
  std::shared_ptr<SharedMediaController> media;
  std::unique_ptr<PageDriver> screen;
};

void keepPicture(const Viewer& viewer, const QString& name) {
  const auto folder = qEnvironmentVariable("PALVORA_PICTURES");
  if (!folder.isEmpty())
    viewer.screen->window().grabWindow().save(folder + u'/' + name + u".png"_s);
}

std::int64_t wallClock() { return QDateTime::currentMSecsSinceEpoch(); }

TEST(SharedMediaJourney, TwoPeopleSeeTheSameMoment) {
  if (const auto reason = whyNoMedia(); !reason.empty()) GTEST_SKIP() << reason;
  Standin service;
  Viewer host, guest;
  const QString meeting = meet(service, host, guest);
  host.watch(meeting);
  ASSERT_TRUE(
      waitUntil([&] { return host.container.read(webSocketNotifierProvider).isConnected(); }));
  host.media->startYoutube(u"abcdefghijk"_s, wallClock());
  ASSERT_TRUE(waitUntil([&] { return host.plays() && host.now().isLocalController(); }));

  // Somebody who comes later.
  guest.watch(meeting);
  ASSERT_TRUE(waitUntil([&] { return guest.plays(); }));
  const auto areInStep = [&] {
    const double apart = std::abs(host.player()->positionMs() - guest.player()->positionMs());
    return host.plays() && guest.plays() && apart <= 1500;
  };
  EXPECT_TRUE(waitUntil(areInStep));
  keepPicture(host, u"host"_s);
  keepPicture(guest, u"guest"_s);

  // As with the controls on the page.
  auto* const page = host.find<ui::WebVideoModel>();
  Q_EMIT page->scriptWanted(u"ytCommand('seekTo', [60, true])"_s);
  EXPECT_TRUE(waitUntil([&] { return guest.player()->positionMs() >= 60'000; }));
  EXPECT_TRUE(waitUntil(areInStep));
  Q_EMIT page->scriptWanted(u"ytCommand('pauseVideo', [])"_s);
  EXPECT_TRUE(waitUntil([&] { return guest.player()->playerState() == ui::SharedPlayer::Paused; }));

  host.media->startYoutube(u"abcdefghijk"_s, wallClock());
  EXPECT_TRUE(waitUntil([&] { return areInStep() && host.player()->positionMs() < 60'000; }))
      << "the same video begins anew";

  host.media->stop();
  EXPECT_TRUE(waitUntil([&] { return !guest.now().isActive() && !guest.player(); }));

  host.media->startFile(u"film.webm"_s, wallClock() - 30'000, u"A film"_s);
  EXPECT_TRUE(waitUntil([&] { return host.plays() && guest.plays() && areInStep(); }));

  host.media->startYoutube(u"abcdefgGONE"_s, wallClock());
  EXPECT_TRUE(guest.screen->shows(u"This video isn't available."_s));
  EXPECT_FALSE(guest.screen->find(u"Open in browser"_s));
}

// A co-host drives the video, the host watches.
TEST(SharedMediaJourney, TheOtherFollowsWhateverHappensToTheVideo) {
  if (const auto reason = whyNoMedia(); !reason.empty()) GTEST_SKIP() << reason;
  Standin service;
  Viewer host, driver;
  const QString meeting = meet(service, host, driver);
  const auto rules = host.container.read(data::meetingRepositoryProvider);
  const QString driverId = driver.container.read(ownPlaceProvider).canonicalId;
  await(rules->grantCoHost(meeting, driverId, driver.identity(), u"Ben"_s));
  host.watch(meeting);
  driver.watch(meeting);
  ASSERT_TRUE(waitUntil([&] {
    return driver.container.read(webSocketNotifierProvider).isConnected() &&
           driver.media->mayStop();
  }));
  driver.media->startYoutube(u"abcdefghijk"_s, wallClock());

  const auto together = [&](int state, double tolerance) {
    return host.player() && driver.player() && host.player()->playerState() == state &&
           driver.player()->playerState() == state &&
           std::abs(host.player()->positionMs() - driver.player()->positionMs()) <= tolerance;
  };
  const auto play = [&] { return together(ui::SharedPlayer::Playing, 1500); };
  const auto restAt = [&](double seconds) {
    return together(ui::SharedPlayer::Paused, 300) &&
           std::abs(host.player()->positionMs() / 1000 - seconds) < 0.3;
  };
  const auto seek = [&](int seconds) {
    Q_EMIT driver.find<ui::WebVideoModel>()->scriptWanted(
        u"ytCommand('seekTo', [%1])"_s.arg(seconds));
  };
  const auto board = host.container.holder(whiteboardNotifierProvider(meeting));
  const struct {
    const char* what;
    std::function<void()> happens;
    std::function<bool()> follows;
  } steps[] = {
      {"begins", [] {}, play},
      {"a press pauses it", [&] { driver.press(); },
       [&] { return together(ui::SharedPlayer::Paused, 300); }},
      {"another place is shown", [&] { seek(68); }, [&] { return restAt(68); }},
      {"and another", [&] { seek(20); }, [&] { return restAt(20); }},
      {"a press goes on", [&] { driver.press(); }, play},
      {"two presses fill the screen", [&] { driver.pressTwice(); },
       [&] { return driver.screen->find(u"Exit fullscreen"_s); }},
      {"Escape leaves it although the picture has the keyboard",
       [&] { driver.screen->press(Qt::Key_Escape); },
       [&] { return !driver.screen->find(u"Exit fullscreen"_s) && play(); }},
      {"a whiteboard covers it", [&] { board->open(); },
       [&] { return !host.player() && !driver.player() && !host.now().session->isPlaying(); }},
      {"which closes", [&] { await(board->close(true)); }, play},
      {"paused and moved without a line",
       [&] {
         service.post(u"/channel"_s, {{"user", "ines"}, {"silent", true}});
         driver.press();
         seek(30);
         service.post(u"/channel"_s, {{"user", "ines"}, {"silent", false}, {"drop", true}});
       },
       [&] { return restAt(30); }},
      {"her role is taken back, and the host ends it",
       [&] {
         await(rules->revokeCoHost(meeting, driverId));
         host.screen->click(u"Stop"_s);
       },
       [&] { return !host.now().isActive() && !driver.now().isActive(); }},
  };
  for (const auto& [what, happens, follows] : steps) {
    happens();
    ASSERT_TRUE(waitUntil(follows)) << what << "\nhost " << host << "\ndriver " << driver;
    keepPicture(host, QString::fromLatin1(what));
  }
}

TEST(SharedMediaJourney, AFileOfTheHostPlaysForAGuestWithoutAnAccount) {
  if (const auto reason = whyNoMedia(); !reason.empty()) GTEST_SKIP() << reason;
  Standin service;
  Viewer host, guest;
  const QString meeting = meet(service, host, guest, {});
  host.watch(meeting);
  guest.watch(meeting);
  ASSERT_TRUE(waitUntil([&] {
    return host.container.read(webSocketNotifierProvider).isConnected() && host.media->mayStop();
  }));
  const QString upload = u"/meetings/%1/shared-media/upload"_s.arg(meeting);
  const auto choose = [&] {
    ui::ShareVideoModel::ask(meeting);
    host.screen->click(u"Choose file"_s);
    QFileDialog* files = nullptr;
    ASSERT_TRUE(waitUntil(
        [&] { return files = qobject_cast<QFileDialog*>(QApplication::activeWindow()); }));
    files->setDirectory(QStringLiteral(STANDIN_FOLDER "/files"));
    QTest::keyClicks(files->focusWidget(), u"film.webm"_s);
    QTest::keyClick(files->focusWidget(), Qt::Key_Return);
    ASSERT_TRUE(host.screen->shows(u"film.webm"_s));
  };
  const auto send = [&] {
    const QString play = u"Play for everyone"_s;
    host.screen->click(play);
    ASSERT_TRUE(waitUntil([&] { return !host.screen->find(play); })) << "the dialog has gone";
  };

  service.post(u"/faults"_s, {{"path", upload}, {"status", 413}});
  choose();
  EXPECT_EQ(service.callsTo(upload), 0);
  send();
  EXPECT_TRUE(host.screen->shows(u"Too large to upload"_s));
  host.screen->click(u"Retry"_s);
  EXPECT_TRUE(waitUntil([&] { return host.plays() && guest.plays(); }));
  EXPECT_TRUE(guest.screen->shows(u"film.webm"_s));
  host.media->stop();
  ASSERT_TRUE(waitUntil([&] { return !guest.now().isActive(); }));

  service.post(u"/faults"_s, {{"path", upload}, {"delayMs", 1000}});
  choose();
  send();
  EXPECT_TRUE(host.screen->shows(u"Uploading video…"_s));
  await(host.session->disconnect());
  EXPECT_TRUE(waitUntil([&] { return !host.screen->find(u"Uploading video…"_s); }));
}

}  // namespace

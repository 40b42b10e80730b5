// What a player is told to do, and what it tells the meeting.
#include "fake_service/open_channel.h"
#include "providers/signals/co_hosts.h"
#include "testing/meeting.h"
#include "ui/pages/shared_media/web_video_model.h"

using namespace providers;
using namespace testing_kit;
using namespace std::chrono_literals;
using namespace Qt::StringLiterals;

namespace {

class InStep : public Meeting {
 protected:
  InStep() {
    join();
    client->room->join({.identity = u"bo"_s, .metadata = uR"({"chatId":"u:2"})"_s});
    session.anchorTsMs = nowMs();
    player.setProperty("meetingId", u"m1"_s);
    QObject::connect(&player, &ui::WebVideoModel::scriptWanted,
                     [this](const QString& script) { scripts += script; });
    player.startWith(container);
    settle();
  }

  std::int64_t nowMs() const { return clock->now().millis(); }
  void relay() { media->onSession(session); }
  void say(const QString& event, const QString& info) {
    player.receive(uR"({"event":"%1","info":%2})"_s.arg(event, info));
  }
  void stand(int state, double seconds) {
    say(u"infoDelivery"_s, uR"({"currentTime":%1,"playerState":%2})"_s.arg(seconds).arg(state));
  }
  // Says so twice: it has moved on meanwhile.
  void playAt(double seconds) {
    stand(1, seconds - 0.25);
    stand(1, seconds);
  }
  QStringList told() { return std::exchange(scripts, {}); }

  kit::Subscription watched = container.keep(sharedMediaNotifierProvider(u"m1"_s));
  std::shared_ptr<SharedMediaController> media =
      container.holder(sharedMediaNotifierProvider(u"m1"_s));
  SharedMediaSession session{.provider = u"youtube"_s,
                             .sourceId = u"aB3_-456789"_s,
                             .state = u"playing"_s,
                             .positionMs = 100'000,
                             .controllerChatId = u"u:2"_s};
  QStringList scripts;
  ui::WebVideoModel player;
};

TEST_F(InStep, AViewerFollowsWithinTheTolerance) {
  relay();
  EXPECT_TRUE(player.page().toString().endsWith(
      u"/yt_player.html?v=aB3_-456789&start=100&controls=0&mute=0"_s));
  // It says that it plays, and waits for its sound.
  for (int i = 0; i < 3; ++i) stand(1, 98.5);
  EXPECT_EQ(told(), QStringList());
  // At first exactly, then within the tolerance.
  stand(1, 98.6);
  EXPECT_EQ(told(), QStringList{uR"(ytCommand("seekTo", [100.0,true]))"_s});
  playAt(98.6);
  relay();
  EXPECT_EQ(told(), QStringList());
  for (const double seconds : {98.4, 101.6}) {
    playAt(seconds);
    session.rate = session.rate == 1 ? 1.0001 : 1;
    relay();
    EXPECT_EQ(told(), QStringList{uR"(ytCommand("seekTo", [100.0,true]))"_s}) << seconds;
  }
  session.state = u"paused"_s;
  relay();
  EXPECT_EQ(told(), QStringList{uR"(ytCommand("pauseVideo", []))"_s});
  stand(2, 100);
  pass(10s);
  EXPECT_EQ(told(), QStringList());
  // Somebody looks for a place to show.
  for (const double seconds : {68.0, 68.5}) {
    session.positionMs = std::llround(seconds * 1000);
    relay();
    EXPECT_EQ(told(), QStringList{uR"(ytCommand("seekTo", [%1,true]))"_s.arg(seconds, 0, 'f', 1)});
    stand(2, seconds);
  }

  session.positionMs = 100'000;
  session.state = u"playing"_s;
  relay();
  told();
  stand(0, 100.5);
  relay();
  EXPECT_EQ(told(), QStringList()) << "the end came a little early here";
  playAt(99);
  told();
  session.state = u"ended"_s;
  relay();
  EXPECT_EQ(told(), QStringList()) << "it comes a little late";
}

TEST_F(InStep, WhoGoesOnLaterThanTheOthersCatchesUp) {
  session.state = u"paused"_s;
  relay();
  stand(2, 99);
  stand(2, 100);
  told();
  pass(60s);
  session.state = u"playing"_s;
  session.anchorTsMs = nowMs();
  relay();
  EXPECT_EQ(told(), QStringList{uR"(ytCommand("playVideo", []))"_s});
  stand(1, 100);
  pass(1s);
  stand(1, 100.1);
  EXPECT_EQ(told(), QStringList{uR"(ytCommand("seekTo", [101.0,true]))"_s});
  // This has taken 2 s, and so will the next one.
  pass(2s);
  playAt(101.2);
  EXPECT_EQ(told(), QStringList{uR"(ytCommand("seekTo", [105.0,true]))"_s});
}

TEST_F(InStep, ASlowLineGetsTimeToLoad) {
  relay();
  stand(3, 50);
  for (const int jumps : {0, 1, 0, 1}) {
    pass(5s);
    EXPECT_EQ(told().filter(u"seekTo"_s).size(), jumps);
  }
}

// The user's own video.
class Driving : public InStep {
 protected:
  Driving() {
    fake_service::openChannel(container, server);
    session.controllerChatId = u"u:1"_s;
  }

  // How often the others have been told so.
  bool hasSaid(const QString& text, int times) const {
    return waitUntil([&] {
      return times == std::ranges::count_if(server.received(u"SEND"_s), [&](const auto& frame) {
               return frame.body.contains(text);
             });
    });
  }

  // From the place where it is, so fast.
  void goOn(std::chrono::seconds time, double speed) {
    for (auto passed = 0ms; passed < time; passed += 250ms) {
      pass(250ms);
      stand(1, player.positionMs() / 1000 + speed / 4);
    }
  }

  const fake_service::StompServer server;
};

TEST_F(Driving, WhoStopsAVideoAtItsFirstMomentStopsItForAll) {
  const QString stop = uR"("state":"paused")"_s;
  session.positionMs = 0;
  relay();
  say(u"onStateChange"_s, u"1"_s);
  say(u"onStateChange"_s, u"2"_s);
  EXPECT_TRUE(hasSaid(stop, 1));

  // It had already moved on when it was stopped.
  session.sourceId = u"another_one"_s;
  relay();
  stand(1, 0);
  stand(2, 0.01);
  EXPECT_TRUE(hasSaid(stop, 2));
}

// Until the service has relayed the new start, the former player goes on talking.
TEST_F(Driving, TheSameVideoBeginsAnewAlsoForWhoDrivesIt) {
  container.holder(coHostProvider)->grant(u"me"_s);
  relay();
  playAt(100);
  pass(1s);
  session.positionMs = 0;
  session.anchorTsMs = nowMs();
  ASSERT_TRUE(media->startYoutube(session.sourceId, session.anchorTsMs));
  pass(100ms);
  stand(2, 101);
  relay();
  EXPECT_TRUE(player.page().toString().contains(u"start=0"_s));
}

// Else they would run ahead of it.
TEST_F(Driving, TheOthersHearOfAVideoOnceItMoves) {
  relay();
  stand(1, 100);
  stand(1, 100);
  pass(5s);
  stand(1, 100.2);
  EXPECT_TRUE(hasSaid(uR"("positionMs":100200)"_s, 1));
  EXPECT_TRUE(hasSaid(uR"("positionMs":100000)"_s, 0));
}

TEST_F(Driving, WhoWaitsForHisVideoTakesNobodyBack) {
  relay();
  playAt(100);
  goOn(4s, 0);
  goOn(4s, 2);
  goOn(8s, 1);
  EXPECT_TRUE(hasSaid(uR"("positionMs")"_s, 2)) << "it has made up for that";
}

TEST_F(Driving, WhoFallsBehindIsFollowedOnceHisVideoGoesOn) {
  relay();
  playAt(100);
  goOn(4s, 0);
  goOn(7s, 1);
  EXPECT_TRUE(hasSaid(uR"("positionMs":105750)"_s, 1));
  EXPECT_TRUE(hasSaid(uR"("positionMs")"_s, 2));
}

TEST_F(Driving, WhoPlaysAVideoFasterTakesTheOthersWithHim) {
  relay();
  playAt(100);
  goOn(16s, 1.5);
  EXPECT_TRUE(hasSaid(uR"("positionMs")"_s, 3));
}

TEST_F(Driving, WhoeverTurnsOutToDriveGetsTheControls) {
  for (const auto& [driver, controls] :
       {std::pair(u"u:2"_s, u"controls=0"_s), {u"u:1"_s, u"controls=1"_s}}) {
    session.controllerChatId = driver;
    relay();
    EXPECT_TRUE(player.page().toString().contains(controls)) << driver.toStdString();
  }
}

TEST_F(Driving, APlayerThatDoesNotBeginIsToldAgain) {
  relay();
  stand(3, 100);
  pass(10s);
  const QString play = uR"(ytCommand("playVideo", []))"_s;
  EXPECT_EQ(told(), QStringList({play, play})) << "and skips nothing";
}

TEST_F(InStep, OnlyAVideoThatShouldPlayCanFail) {
  session.state = u"paused"_s;
  relay();
  pass(60s);
  EXPECT_FALSE(player.failed());
  session.state = u"playing"_s;
  relay();
  pass(20s);
  EXPECT_FALSE(player.failed());
  EXPECT_TRUE(told().contains(uR"(ytCommand("listening", []))"_s));
  pass(20s);
  EXPECT_TRUE(player.failed());
  EXPECT_EQ(player.diagnostic(), u"no player response"_s);

  session.sourceId = u"another_one"_s;
  relay();
  EXPECT_FALSE(player.failed());
  stand(-1, 0);
  pass(20s);
  EXPECT_EQ(player.diagnostic(), u"state=-1 t=0.0"_s);

  session.sourceId = u"it_is_over1"_s;
  relay();
  stand(0, 90);
  pass(60s);
  EXPECT_FALSE(player.failed());

  session.sourceId = u"the_third_1"_s;
  relay();
  say(u"onError"_s, u"150"_s);
  EXPECT_TRUE(player.failed());
  EXPECT_EQ(player.diagnostic(), QString());
  EXPECT_EQ(player.reason(), u"The owner doesn't allow this video to play inside other apps."_s);
}

TEST_F(InStep, APageThatDidNotArriveIsLoadedAgain) {
  int loads = 0;
  QObject::connect(&player, &ui::WebVideoModel::pageChanged, [&] { ++loads; });
  relay();
  player.loadAgain();
  pass(2s);
  EXPECT_EQ(loads, 2);
  // Another video does not wait for it.
  player.loadAgain();
  session.sourceId = u"another_one"_s;
  relay();
  pass(2s);
  EXPECT_EQ(loads, 3);
}

TEST_F(InStep, NonsenseOfThePageDoesNoHarm) {
  relay();
  for (const auto& text : {u"{"_s, u"[]"_s, u"null"_s}) player.receive(text);
  EXPECT_TRUE(player.isSilent());
  say(u"infoDelivery"_s, uR"({"currentTime":1e308,"playerState":1e300})"_s);
  say(u"infoDelivery"_s, u"7"_s);
  say(u"onStateChange"_s, uR"("x")"_s);
  pass(2s);
  EXPECT_FALSE(player.failed());
}

TEST_F(InStep, OnlyTheExpectedHostsAreLoaded) {
  relay();
  const QUrl page = player.page();
  const auto onPage = [&](const QString& path) { return page.resolved(QUrl(path)); };
  const std::tuple<QUrl, bool, bool> cases[] = {
      {page, true, true},
      {onPage(u"/other"_s), true, false},
      {onPage(u"/other"_s), false, true},
      {QUrl(u"https://www.youtube-nocookie.com/embed/x"_s), false, true},
      {QUrl(u"https://www.youtube.com/embed/x"_s), true, false},
      {QUrl(u"http://www.youtube.com/embed/x"_s), false, false},
      {QUrl(u"https://notyoutube.com/"_s), false, false},
      {QUrl(u"https://youtube.com.evil.example/"_s), false, false},
      {QUrl(u"file:///etc/passwd"_s), false, false},
  };
  for (const auto& [address, isWholePage, isFine] : cases)
    EXPECT_EQ(player.mayLoad(address, isWholePage), isFine) << address.toString().toStdString();
}

}  // namespace

// One person's side of a shared video, against a service that relays what the test says.
#include <QTemporaryDir>

#include "fake_service/channel_address.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/shared_media/film_upload.h"
#include "providers/shared_media/shared_media_controller.h"
#include "providers/shared_media/stage_taken.h"
#include "providers/signals/co_hosts.h"
#include "testing/meeting.h"

using namespace providers;
using namespace testing_kit;
using namespace Qt::StringLiterals;
using namespace std::chrono_literals;
using kit::Json;

namespace {

const QString id = u"aB3_-456789"_s;

class SharedMedia : public Meeting {
 protected:
  SharedMedia() {
    join();
    container.holder(webSocketNotifierProvider)->connect().detach();
    EXPECT_TRUE(waitUntil([&] { return asked() > 0 && !server->subscriptions().isEmpty(); }));
  }

  SharedMediaState now() const { return container.read(sharedMediaNotifierProvider(u"m1"_s)); }
  void tell(const Json& session) {
    server->publish(u"/topic/meeting/m1"_s,
                    kit::toJsonText({{"type", "SHARED_MEDIA"}, {"session", session}}));
  }
  QList<Json> sent(const QString& destination = u"/app/meeting/m1/shared-media"_s) const {
    QList<Json> bodies;
    for (const auto& frame : server->received(u"SEND"_s))
      if (frame.header(u"destination") == destination) bodies += *kit::parseJson(frame.body);
    return bodies;
  }
  qsizetype asked() const { return sent(u"/app/meeting/m1/shared-media/sync"_s).size(); }

  std::unique_ptr<fake_service::StompServer> server = std::make_unique<fake_service::StompServer>();
  const fake_service::ChannelAddress address{*server};
  kit::Subscription watched = container.keep(sharedMediaNotifierProvider(u"m1"_s));
  std::shared_ptr<SharedMediaController> media =
      container.holder(sharedMediaNotifierProvider(u"m1"_s));
  Json playing{{"provider", "youtube"}, {"sourceId", id}, {"state", "playing"},
               {"positionMs", 1000.7},  {"rate", 1},      {"controllerChatId", "u:1"},
               {"anchorTsMs", 5000}};
};

TEST_F(SharedMedia, ShowsWhatIsRelayedAndOnlyTheDriverReports) {
  container.holder(coHostProvider)->grant(u"me"_s);
  media->startYoutube(id, 5000);
  ASSERT_TRUE(waitUntil([&] { return sent().size() == 1; }));
  EXPECT_EQ(kit::toJsonText(sent()[0]),
            uR"({"type":"SHARED_MEDIA","session":{"provider":"youtube","sourceId":"aB3_-456789",)"
            uR"("state":"playing","positionMs":0,"rate":1.0,"anchorTsMs":5000}})"_s);
  EXPECT_FALSE(now().isActive());

  tell(playing);
  ASSERT_TRUE(waitUntil([&] { return now().isLocalController(); }));
  EXPECT_EQ(now().session->positionMs, 1000);
  media->publishState(9000, 4000, u"paused"_s, 1);
  ASSERT_TRUE(waitUntil([&] { return sent().size() == 2; }));
  EXPECT_EQ(sent()[1]["session"]["controllerChatId"], "u:1");
  EXPECT_EQ(sent()[1]["session"]["positionMs"], 4000);
  EXPECT_EQ(now().session->state, u"playing"_s);

  playing["controllerChatId"] = "u:2";
  tell(playing);
  ASSERT_TRUE(waitUntil([&] { return !now().isLocalController(); }));
  media->publishState(9000, 4000, u"paused"_s, 1);
  media->stop();
  EXPECT_FALSE(now().isActive());
  ASSERT_TRUE(waitUntil([&] { return sent().size() >= 3; }));
  EXPECT_EQ(sent()[2]["session"]["provider"], "none");
}

TEST_F(SharedMedia, WhatStillPlaysDoesNotTakeThePlaceOfWhatWasStarted) {
  container.holder(coHostProvider)->grant(u"me"_s);
  tell(playing);
  ASSERT_TRUE(waitUntil([&] { return now().isLocalController(); }));
  media->startYoutube(u"another_one"_s, 9000);
  media->publishState(9100, 4000, u"playing"_s, 1);
  playing["sourceId"] = "another_one";
  playing["anchorTsMs"] = 9000;
  tell(playing);
  ASSERT_TRUE(waitUntil([&] { return now().session->sourceId == u"another_one"; }));
  media->publishState(9200, 0, u"paused"_s, 1);
  ASSERT_TRUE(waitUntil([&] { return sent().size() == 2; }));
  for (const auto& one : sent()) EXPECT_EQ(one["session"]["sourceId"], "another_one");
}

// Nobody sees it meanwhile.
TEST_F(SharedMedia, WaitsUnderAWhiteboardAndASharedScreenAndGoesOnFromThere) {
  container.holder(coHostProvider)->grant(u"me"_s);
  const auto board = [this](const char* state) {
    server->publish(u"/topic/meeting/m1"_s, kit::toJsonText({{"type", "WHITEBOARD"},
                                                             {"session",
                                                              {{"boardUuid", "b1"},
                                                               {"state", state},
                                                               {"epoch", 0},
                                                               {"allowAllDraw", true},
                                                               {"openedAtMs", 1}}}}));
  };
  const media::Publication screen{.sid = u"screen"_s,
                                  .kind = media::TrackKind::video,
                                  .source = media::TrackSource::screenShare};
  client->room->join({.identity = u"bo"_s});
  // What the service is told, which it relays.
  auto says = [&, count = qsizetype(0)](const char* state, std::int64_t positionMs) mutable {
    const bool isSaid = waitUntil([&] { return sent().size() > count; });
    const auto session = isSaid ? sent()[count++]["session"] : Json::object();
    EXPECT_EQ(kit::textMember(session, "state"), QString::fromLatin1(state));
    EXPECT_EQ(kit::integerMember(session, "positionMs"), positionMs);
    playing = session;
    playing["controllerChatId"] = "u:1";
    tell(playing);
    waitUntil([&] { return now().session == SharedMediaSession::fromJson(playing); });
  };
  const auto nowMs = [this] { return clock->now().millis(); };

  board("open");
  ASSERT_TRUE(waitUntil([&] { return container.read(stageIsTakenProvider(u"m1"_s)); }));
  media->startYoutube(id, nowMs());
  says("paused", 0);
  pass(1min);
  board("closed");
  says("playing", 0);

  pass(6s);
  client->room->offer(u"bo"_s, screen);
  says("paused", 6000);
  pass(10s);
  // The line had died, and the service knows nothing of it.
  playing["state"] = "playing";
  tell(playing);
  says("paused", 6000);
  client->room->withdraw(u"bo"_s, screen.sid);
  says("playing", 6000);

  media->publishState(nowMs(), 7000, u"paused"_s, 1);
  says("paused", 7000);
  client->room->offer(u"bo"_s, screen);
  client->room->withdraw(u"bo"_s, screen.sid);
  settle();
  media->publishState(nowMs(), 8000, u"paused"_s, 1);
  says("paused", 8000);
}

TEST_F(SharedMedia, LeavesTheStageWhenNobodyPresentCanEndIt) {
  const auto bo = [this] {
    client->room->join(
        {.identity = u"bo"_s, .name = u"Bo"_s, .metadata = uR"({"chatId":"u:2"})"_s});
    settle();
  };
  bo();
  playing["controllerChatId"] = "u:2";
  tell(playing);
  ASSERT_TRUE(waitUntil([&] { return now().isActive(); }));
  client->room->leave(u"bo"_s);
  pass(5s);
  EXPECT_TRUE(now().isActive()) << "he may have lost his line only";
  pass(15s);
  EXPECT_FALSE(now().isActive());
  bo();
  EXPECT_TRUE(now().isActive());

  client->room->join({.identity = u"cy"_s, .metadata = uR"({"role":"host"})"_s});
  client->room->leave(u"bo"_s);
  pass(1min);
  EXPECT_TRUE(now().isActive()) << "the host can end it";
}

TEST_F(SharedMedia, LeavesWhatMakesNoSenseAndStopsWithTheOthers) {
  tell(playing);
  ASSERT_TRUE(waitUntil([&] { return now().isActive(); }));
  const auto before = now();
  LogLines log;
  for (const auto& [key, value] :
       std::initializer_list<std::pair<const char*, Json>>{{"sourceId", "../../evil?x="},
                                                           {"sourceId", 7},
                                                           {"positionMs", "soon"},
                                                           {"rate", 1e300}}) {
    auto broken = playing;
    broken[key] = value;
    tell(broken);
  }
  server->publish(u"/topic/meeting/m1"_s, u"{"_s);
  ASSERT_TRUE(waitUntil([&] {
    return std::ranges::count_if(log.lines, [](const QString& line) {
             return line.contains(u"shared-media"_s);
           }) == 5;
  }));
  EXPECT_EQ(now(), before);

  playing["state"] = "stopped";
  tell(playing);
  EXPECT_TRUE(waitUntil([&] { return !now().session; }));
}

TEST_F(SharedMedia, AsksAgainAfterALostConnection) {
  const auto port = server->port();
  server.reset();
  ASSERT_TRUE(waitUntil([&] { return !container.read(webSocketNotifierProvider).isConnected(); }));
  server = std::make_unique<fake_service::StompServer>(port);
  ASSERT_TRUE(waitUntil([&] {
    pass(std::chrono::seconds(1));
    return asked() > 0;
  }));
  tell(playing);
  EXPECT_TRUE(waitUntil([&] { return now().isActive(); }));
}

// Some services say nothing when no video is shared.
TEST_F(SharedMedia, EndsWhenNobodyTellsOfItOnANewLine) {
  tell(playing = {{"provider", "youtube"}, {"sourceId", id}, {"state", "playing"}});
  ASSERT_TRUE(waitUntil([&] { return now().session.has_value(); }));
  int beats = 0;
  const auto heard =
      container.holder(webSocketNotifierProvider)->subscribe(u"/topic/beat"_s, [&](const auto&) {
        ++beats;
      });
  const auto port = server->port();
  server.reset();
  ASSERT_TRUE(waitUntil([&] { return !container.read(webSocketNotifierProvider).isConnected(); }));
  server = std::make_unique<fake_service::StompServer>(port);
  pass(1s);
  ASSERT_TRUE(waitUntil([&] { return asked() == 1; }));
  for (int i = 1; i <= 3; ++i) {
    EXPECT_TRUE(now().session);
    server->publish(u"/topic/beat"_s, u"{}"_s);
    ASSERT_TRUE(waitUntil([&] { return beats == i; }));
    pass(10s);
  }
  EXPECT_FALSE(now().session);
}

// The line is dead, and that is known or not yet.
TEST_F(SharedMedia, WhatIsEndedWithoutALineIsEndedWithTheNext) {
  container.holder(coHostProvider)->grant(u"me"_s);
  for (const bool known : {true, false}) {
    tell(playing);
    ASSERT_TRUE(waitUntil([&] { return now().isActive(); }));
    const auto port = server->port();
    if (!known) media->stop();
    server.reset();
    ASSERT_TRUE(
        waitUntil([&] { return !container.read(webSocketNotifierProvider).isConnected(); }));
    EXPECT_FALSE(media->startYoutube(id, 5000));
    if (known) media->stop();
    EXPECT_FALSE(now().isActive());
    server = std::make_unique<fake_service::StompServer>(port);
    ASSERT_TRUE(waitUntil([&] {
      pass(std::chrono::seconds(1));
      return asked() > 0;
    }));
    tell(playing);
    ASSERT_TRUE(waitUntil([&] { return sent().size() == 1; }));
    EXPECT_EQ(sent()[0]["session"]["provider"], "none");
    EXPECT_FALSE(now().isActive());
  }
}

TEST_F(SharedMedia, AFilmOfOnesOwnTakesNothingFromTheStage) {
  QTemporaryDir folder;
  const QString path = folder.filePath(u"lesson.mp4"_s);
  QFile file(path);
  ASSERT_TRUE(file.open(QFile::WriteOnly) && file.write("film") > 0 && file.flush());
  service->answer = [other = service->answer](const core::HttpRequest& call) {
    return call.path.endsWith(u"/upload")
               ? fake_service::FakeSender::json(200, {{"objectKey", "k"}})
               : other(call);
  };
  const auto provider = filmUploadProvider(u"m1"_s);
  const auto kept = container.keep(provider);
  const auto film = container.holder(provider);
  const auto step = [&] { return container.read(provider).step; };
  using enum FilmUploadState::Step;
  container.holder(coHostProvider)->grant(u"me"_s);
  container.set(coHostsAreKnownProvider, true);
  tell(playing);
  ASSERT_TRUE(waitUntil([&] { return now().isActive(); }));

  film->play(path);
  EXPECT_EQ(container.read(provider), (FilmUploadState{there, 0, u"lesson.mp4"_s}));
  EXPECT_TRUE(film->begin());
  ASSERT_TRUE(waitUntil([&] { return sent().size() == 1; }));
  EXPECT_EQ(sent()[0]["session"]["sourceId"], "k");
  EXPECT_EQ(sent()[0]["session"]["title"], "lesson.mp4");
  EXPECT_EQ(step(), there) << "the line may have died";
  playing["provider"] = "file";
  playing["sourceId"] = "k";
  tell(playing);
  EXPECT_TRUE(waitUntil([&] { return step() == none; }));

  playing["state"] = "ended";
  tell(playing);
  ASSERT_TRUE(waitUntil([&] { return now().session->state == u"ended"_s; }));
  film->play(path);
  EXPECT_TRUE(waitUntil([&] { return sent().size() == 2; })) << "nobody watches any more";

  service->gate.emplace();
  film->play(path);
  EXPECT_EQ(step(), sending);
  container.holder(coHostProvider)->revoke(u"me"_s);
  settle();
  EXPECT_EQ(step(), none);
  std::exchange(service->gate, std::nullopt)->complete();
  settle();
  EXPECT_EQ(step(), none) << "he leads no more";
}

}  // namespace

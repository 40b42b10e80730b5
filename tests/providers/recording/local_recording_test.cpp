// Recording on this device, with a host that the test plays.
#include "providers/recording/local_recording_controller.h"

#include <QImage>

#include "providers/realtime/websocket_provider.h"
#include "providers/recording/recorders.h"
#include "providers/recording/recording_scene_source.h"
#include "providers/signals/local_recording_room.h"
#include "providers/signals/meeting.h"
#include "services/recording/text_picture.h"

using namespace providers;
using namespace signals_test;

namespace {

using enum LocalRecordingStatus;
using File = services::LocalRecordingBackendNative::File;

class LocalRecording : public Meeting {
 protected:
  LocalRecording() {
    token["host"] = true;
    channels.host.answer(u"mondara/local_recording"_s, [this](QString method, QVariant arguments) {
      return answerHost(method, arguments.toMap());
    });
    container.set(host::messengerProvider, &channels.application);
    recorder = container.holder(localRecordingControllerProvider);
    recorder->sceneSource = [this] {
      return recordingSceneInput(container.read(roomNotifierProvider),
                                 container.read(roomViewPrefsProvider), {}, false);
    };
  }

  kit::Task<QVariant> answerHost(QString method, QVariantMap arguments) {
    calls += method;
    last[method] = arguments;
    if (method == u"setBitmap") bitmaps += arguments.value(u"id"_s).toString();
    if (const auto gate = gates.value(method)) co_await *gate;
    if (method == refused) throw host::ChannelError(refusal, u"ffmpeg is not available"_s);
    if (method == u"prepare") co_return u"/videos/a.mp4"_s;
    if (method == u"stop") co_return QVariantMap{{u"durationMs"_s, 0}, {u"partial"_s, isPartial}};
    co_return QVariant();
  }
  // The next calls of a method wait for the test.
  std::shared_ptr<kit::Completer<>> hold(const QString& method) {
    return *gates.insert(method, std::make_shared<kit::Completer<>>());
  }

  QStringList hostCalls() const {
    QStringList rest = calls;
    rest.removeIf(
        [](const QString& call) { return call == u"updateScene" || call == u"setBitmap"; });
    return rest;
  }
  int told(const QString& what) const {
    return service->count(u"/meetings/m1/local-recording/"_s + what);
  }
  LocalRecordingStatus status() const { return recorder->state(); }
  // What the user is told of the recording that has ended.
  std::optional<File> ended() const { return container.read(endedLocalRecordingProvider); }

  host::MethodChannels channels;
  QStringList calls, bitmaps;
  QMap<QString, QVariantMap> last;
  QMap<QString, std::shared_ptr<kit::Completer<>>> gates;
  QString refused, refusal = u"unsupported"_s;
  bool isPartial = false;
  std::shared_ptr<LocalRecordingController> recorder;
};

TEST_F(LocalRecording, RunsFromTheFirstSceneToTheFinishedFile) {
  EXPECT_THROW(await(recorder->start(u"m1"_s, {})), std::runtime_error);  // no room yet
  join();
  await(recorder->start(u"m1"_s, u"Weekly/Sync"_s));
  EXPECT_EQ(status(), recording);
  EXPECT_EQ(hostCalls(), (QStringList{u"prepare"_s, u"start"_s}));
  const QString time = clock->now().toDateTime().toString(u"yyyy-MM-dd HH.mm.ss"_s);
  EXPECT_EQ(last[u"prepare"_s][u"fileName"_s], u"Weekly Sync "_s + time + u".mp4"_s);
  EXPECT_EQ(told(u"start"_s), 1);
  EXPECT_EQ(calls.count(u"updateScene"_s), 1);
  clock->advance(670ms);
  EXPECT_EQ(calls.count(u"updateScene"_s), 11);

  await(recorder->pause());
  EXPECT_EQ(status(), paused);
  await(recorder->resume());
  await(recorder->reportStillRecording());
  EXPECT_EQ(told(u"start"_s), 2);

  const auto gate = hold(u"stop"_s);
  auto stopping = recorder->stop();
  EXPECT_EQ(status(), idle);
  EXPECT_EQ(told(u"stop"_s), 1) << "the file may take longer than the program lasts";
  EXPECT_FALSE(ended());
  gate->complete();
  await(std::move(stopping));
  EXPECT_EQ(ended(), File{u"/videos/a.mp4"_s});
  calls.clear();
  clock->advance(1s);
  EXPECT_EQ(calls, QStringList());
}

TEST_F(LocalRecording, TheMeetingIsOnlyPausedWhileNobodyElseRecords) {
  const auto isPaused = [this] { return container.read(recordingPausedProvider); };
  const auto others = container.holder(localRecordingRoomProvider);
  join();
  await(recorder->start(u"m1"_s, {}));
  EXPECT_FALSE(isPaused());
  await(recorder->pause());
  EXPECT_TRUE(isPaused());
  others->recorderStarted(u"ines"_s, u"Ines"_s);
  EXPECT_FALSE(isPaused());
  others->recorderStopped(u"ines"_s);
  EXPECT_TRUE(isPaused());
  container.set(recordingActiveProvider, true);
  EXPECT_FALSE(isPaused());
}

TEST_F(LocalRecording, AStopWhileStartingCancelsAtEveryStep) {
  join();
  for (const auto& step : {u"prepare"_s, u"start"_s}) {
    calls.clear();
    const auto gate = hold(step);
    auto starting_ = recorder->start(u"m1"_s, {});
    EXPECT_EQ(status(), starting);
    await(recorder->stop());
    EXPECT_EQ(status(), idle);
    EXPECT_EQ(hostCalls().back(), u"abort"_s);
    gates.clear();
    gate->complete();
    await(std::move(starting_));
    clock->advance(1s);
    EXPECT_EQ(status(), idle);
    EXPECT_EQ(hostCalls().back(), u"abort"_s) << step.toStdString();
    EXPECT_EQ(calls.count(u"updateScene"_s), 0);
  }
  EXPECT_EQ(told(u"start"_s), 1);  // only the second time it had come so far
  EXPECT_EQ(told(u"stop"_s), 1);
}

TEST_F(LocalRecording, ANewRecordingWaitsForTheFileBeforeIt) {
  join();
  await(recorder->start(u"m1"_s, {}));
  const auto gate = hold(u"stop"_s);
  auto stopping = recorder->stop();
  calls.clear();
  auto again = recorder->start(u"m1"_s, {});
  EXPECT_EQ(calls, QStringList());
  await(recorder->stop());  // must not touch the file that is being finished
  EXPECT_EQ(calls, QStringList());
  gate->complete();
  await(std::move(stopping));
  EXPECT_TRUE(ended());
  await(std::move(again));
  EXPECT_EQ(calls, QStringList());
}

TEST_F(LocalRecording, FailuresLeaveNothingBehind) {
  join();
  QStringList shown;
  const auto show = [&](const QString& text) { shown += text; };
  refused = u"prepare"_s;
  await(recorder->change(true, u"m1"_s, show));
  EXPECT_EQ(shown, QStringList{u"This device can't record locally"_s}) << "there is no FFmpeg";
  EXPECT_EQ(told(u"start"_s), 0);
  EXPECT_EQ(status(), idle);

  refused.clear();
  hold(u"start"_s);  // and never answers
  auto start = recorder->start(u"m1"_s, {});
  clock->advance(20s);
  EXPECT_THROW(await(std::move(start)), kit::TimedOut);
  EXPECT_EQ(hostCalls().back(), u"abort"_s);
  EXPECT_EQ(told(u"stop"_s), 1);
  EXPECT_EQ(status(), idle);

  gates.clear();
  await(recorder->start(u"m1"_s, {}));
  refused = u"stop"_s;
  shown.clear();
  await(recorder->change(false, u"m1"_s, show));
  EXPECT_EQ(shown, QStringList{u"Saving recording…"_s});
  EXPECT_EQ(ended(), File()) << "nothing could be saved";
  EXPECT_EQ(told(u"stop"_s), 2);
}

TEST_F(LocalRecording, APressWantsTheSameWheneverItComes) {
  join();
  QStringList shown;
  const auto press = [&](bool record) {
    await(recorder->change(record, u"m1"_s, [&](const QString& text) { shown += text; }));
  };
  press(false);  // it has just ended by itself
  EXPECT_EQ(calls, QStringList());
  press(true);
  press(true);
  EXPECT_EQ(status(), recording);
  EXPECT_EQ(shown, QStringList());
  press(false);
  press(false);
  EXPECT_EQ(hostCalls(), (QStringList{u"prepare"_s, u"start"_s, u"stop"_s}));
}

TEST_F(LocalRecording, ThatOutlivesAGuestsTokenEndsForTheOthersToo) {
  join();
  await(recorder->start(u"m1"_s, {}));
  container.set(sessionChatTokenProvider, u"renewed"_s);
  await(recorder->stop());
  const auto stop = std::ranges::find_if(service->calls, [](const auto& call) {
    return call.path.endsWith(u"/local-recording/stop");
  });
  ASSERT_NE(stop, service->calls.end());
  EXPECT_THAT(stop->headers, testing::Contains(std::pair(u"X-Chat-Token"_s, u"renewed"_s)));
}

// The service may have heard what it could not answer, and would tell the others for good.
TEST_F(LocalRecording, AnAnnouncementWithoutAnAnswerIsTakenBack) {
  join();
  const auto good = service->answer;
  service->answer = [](const core::HttpRequest&) -> core::HttpResponse {
    throw core::HttpFailure(core::Trouble::offline);
  };
  EXPECT_THROW(await(recorder->start(u"m1"_s, {})), std::runtime_error);
  EXPECT_EQ(status(), idle);
  EXPECT_EQ(told(u"stop"_s), 1);
  service->answer = good;
  pass(3s);
  EXPECT_EQ(told(u"stop"_s), 2);
  pass(10min);
  EXPECT_EQ(told(u"stop"_s), 2) << "it has been heard";
}

TEST_F(LocalRecording, ThatEndsByItselfIsToldAtOnce) {
  join();
  await(recorder->start(u"m1"_s, {}));
  refused = u"updateScene"_s;
  clock->advance(670ms);
  EXPECT_EQ(status(), recording) << "a scene that was refused is no end";
  refusal = u"ended"_s;
  isPartial = true;
  clock->advance(67ms);
  EXPECT_TRUE(waitUntil([&] { return ended().has_value(); }));
  EXPECT_EQ(ended(),
            (File{.path = u"/videos/a.mp4"_s, .isPartial = true, .end = File::End::failed}));
  EXPECT_EQ(status(), idle);
  EXPECT_EQ(hostCalls().count(u"stop"_s), 1);
  EXPECT_EQ(told(u"stop"_s), 1);
}

TEST_F(LocalRecording, PicturesOfNamesAreSentOncePerText) {
  join();
  for (const auto& identity : {u"ann"_s, u"ann2"_s})
    client->room->join({.sid = identity, .identity = identity, .name = u"Ann"_s});
  client->room->offer(u"ann"_s, {.sid = u"TR_1"_s,
                                 .kind = media::TrackKind::audio,
                                 .source = media::TrackSource::microphone});
  await(recorder->start(u"m1"_s, {}));
  // The local user, Ann, Ann without a microphone, and the clock.
  EXPECT_EQ(bitmaps.size(), 4);
  const auto tiles = last[u"updateScene"_s][u"tiles"_s].toList();
  ASSERT_EQ(tiles.size(), 3);
  EXPECT_EQ(tiles.at(0).toMap()[u"w"_s], 619);

  client->room->mute(u"ann"_s, u"TR_1"_s);
  clock->advance(67ms);
  EXPECT_EQ(bitmaps.size(), 4);  // both are muted Anns now
  clock->advance(1s);
  EXPECT_EQ(bitmaps.mid(3), (QStringList{u"clock:a"_s, u"clock:b"_s}));
  EXPECT_EQ(last[u"updateScene"_s][u"clock"_s], u"clock:b"_s);
}

// Devices and gateways do not always say what a track is, and may send several.
TEST_F(LocalRecording, WhatIsSeenAndHeardOfSomebodyIsRecorded) {
  using enum media::TrackKind;
  join();
  client->room->join({.sid = u"box"_s, .identity = u"box"_s});
  for (const auto& track : {media::Publication{.sid = u"off"_s, .kind = audio, .muted = true},
                            {.sid = u"voice"_s, .kind = audio},
                            {.sid = u"hall"_s, .kind = audio},
                            {.sid = u"dark"_s, .kind = video, .muted = true},
                            {.sid = u"face"_s, .kind = video}}) {
    client->room->offer(u"box"_s, track);
    client->room->setSubscribed(track.sid, true);
  }
  const auto scene = [&] { return services::buildRecordingScene(*recorder->sceneSource()); };
  EXPECT_TRUE(waitUntil([&] { return scene().tiles.back().videoTrack == "face"; }));
  EXPECT_FALSE(scene().tiles.back().muted);
  EXPECT_EQ(scene().audioTracks, (std::vector<std::string>{"voice", "hall"}));
}

TEST(TextPicture, IsAPlateWithCleanLetters) {
  const QImage picture = services::textPicture(u"Ann Ågren"_s);
  EXPECT_EQ(picture.format(), QImage::Format_RGBA8888_Premultiplied);
  EXPECT_EQ(picture.bytesPerLine(), picture.width() * 4);
  EXPECT_EQ(picture.pixelColor(0, 0).alpha(), 0);
  EXPECT_EQ(picture.pixelColor(3, picture.height() / 2), QColor(0, 0, 0, 0x8C));
  int letters = 0;
  for (int y = 0; y < picture.height(); ++y)
    for (int x = 0; x < picture.width(); ++x) {
      const uchar* pixel = picture.constScanLine(y) + 4 * x;
      letters += pixel[0] > 200;
      // White on black is grey, and no colour is stronger than its alpha.
      ASSERT_TRUE(pixel[0] == pixel[1] && pixel[1] == pixel[2] && pixel[0] <= pixel[3]);
    }
  EXPECT_GT(letters, 20);
  EXPECT_EQ(services::textPicture(u"🔇 Ann Ågren"_s).height(), picture.height());
  for (const auto& name : {u"long "_s, u"long"_s}) {
    EXPECT_LE(services::textPicture(name.repeated(200)).width(), 416);
    EXPECT_LE(services::textPicture(name.repeated(200), 100).width(), 116);
  }
}

}  // namespace

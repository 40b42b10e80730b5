// Real media between two clients over the test server.
#include <atomic>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <thread>

#include <QDeadlineTimer>
#include <QImage>
#include <QJsonDocument>
#include <QSslConfiguration>

#include "guest.h"
#include "media/capture/synthetic.h"
#include "media/ffi/tracks.h"
#include "media/late_goodbye.h"
#include "testing/network.h"

using namespace Qt::StringLiterals;
using namespace media;
using testing_kit::await;
using testing_kit::waitUntil;
using namespace std::chrono_literals;

namespace {

// Whether no more pictures are counted after a while.
bool comesToRest(std::atomic<int>& pictures) {
  return waitUntil([&] {
    pictures = 0;
    return !waitUntil([&] { return pictures > 0; }, 500ms);
  });
}

int threadsNamed(const char* wanted) {
  int threads = 0;
  for (const auto& thread : std::filesystem::directory_iterator("/proc/self/task")) {
    std::string name;
    std::getline(std::ifstream(thread.path() / "comm"), name);
    threads += name == wanted;
  }
  return threads;
}

class RoomTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    if (media_test::whyNoMedia().empty()) server = std::make_unique<media_test::MediaServer>();
  }
  static void TearDownTestSuite() { server.reset(); }
  void SetUp() override {
    if (!server) GTEST_SKIP() << media_test::whyNoMedia();
  }

  // So many of her tracks are on their way back, and stay there.
  static bool annJoinsAnewWithout(int tracks) {
    server->control(u"holdTracks"_s, u"room"_s, {});
    server->control(u"reconnect"_s, u"room"_s, u"ann"_s);
    return waitUntil([=] { return server->state()[0][u"heldTracks"_s].toInt() == tracks; });
  }

  static inline std::unique_ptr<media_test::MediaServer> server;
};

// Threads that the media library makes for a track alone can end before the connection does. This
// test is the first, as a room that was left may still lend its threads.
TEST_F(RoomTest, ATrackIsOpenedWithoutARoomAndGoesFromOneToTheNext) {
  const auto threads = [] { return threadsNamed("signaling_threa"); };
  const int before = threads();
  const auto microphone = await(createMediaClient(DeviceSet::synthetic)->openMicrophone({}));
  EXPECT_LE(threads(), before);
  for (int meeting = 0; meeting < 2; ++meeting) {
    await(microphone->setMuted(true));
    Guest ann(*server, u"ann"_s), bob(*server, u"bob"_s);
    await(ann.room->publish(microphone, {.source = TrackSource::microphone}));
    const auto voice = bob.receive(u"ann"_s, TrackSource::microphone);
    ASSERT_TRUE(voice);
    EXPECT_TRUE(bob.room->remoteParticipants().front().voice()->muted);
    std::atomic<int> loudest = 0;
    const Tap listening = voice->sound().listen([&](const AudioFrame& frame) {
      for (const int16_t sample : frame) loudest = std::max<int>(loudest, std::abs(sample));
    });
    await(microphone->setMuted(false));
    EXPECT_TRUE(waitUntil([&] { return loudest > 4000; }));
  }
}

TEST_F(RoomTest, TwoPeopleSeeAndHearEachOther) {
  Guest ann(*server, u"ann"_s), bob(*server, u"bob"_s);
  ASSERT_TRUE(ann.waitFor<event::ParticipantConnected>());
  const auto camera = ann.publishCamera({1280, 720});
  ann.publishMicrophone();

  std::atomic<int> pictures = 0, loudest = 0;
  const auto video = bob.receive(u"ann"_s, TrackSource::camera);
  const auto audio = bob.receive(u"ann"_s, TrackSource::microphone);
  ASSERT_TRUE(video && audio);
  QSize size;
  const Tap watching = video->pictures().listen([&](const VideoFrame& frame) {
    size = frame.size();
    ++pictures;
  });
  const Tap listening = audio->sound().listen([&](const AudioFrame& frame) {
    for (const int16_t sample : frame) loudest = std::max<int>(loudest, std::abs(sample));
  });
  EXPECT_TRUE(waitUntil([&] { return pictures > 20 && loudest > 4000; }));
  EXPECT_TRUE(waitUntil([&] { return size == QSize(1280, 720); }));

  // Smaller pictures on demand, and large ones again.
  for (const QSize wanted : {QSize(320, 180), QSize(1280, 720)}) {
    bob.room->setShown(ann.camera, wanted);
    EXPECT_TRUE(waitUntil([&] { return size == wanted; }))
        << QJsonDocument(server->state()).toJson(QJsonDocument::Compact).toStdString();
  }

  const auto sent = await(camera->statistics());
  ASSERT_EQ(sent.size(), 3u);
  EXPECT_GT(sent[0].bytesSent, 0u);
  EXPECT_EQ(sent[0].mimeType, u"video/VP8"_s);
  const auto received = await(std::static_pointer_cast<RemoteTrack>(video)->statistics());
  ASSERT_TRUE(received);
  EXPECT_GT(received->framesDecoded, 10u);

  bob.room->setSubscribed(ann.camera, false);
  EXPECT_TRUE(bob.waitFor<event::TrackUnsubscribed>());
  await(ann.room->unpublish(ann.camera));
  EXPECT_FALSE(camera->isCapturing());
  EXPECT_TRUE(bob.waitFor<event::TrackUnpublished>());
  EXPECT_EQ(bob.room->remoteParticipants().front().publications.size(), 1u);

  ann.publishCamera();
  const auto again = bob.receive(u"ann"_s, TrackSource::camera);
  ASSERT_TRUE(again);
  pictures = 0;
  const Tap watchingAgain = again->pictures().listen([&](const VideoFrame&) { ++pictures; });
  EXPECT_TRUE(waitUntil([&] { return pictures > 5; }));
}

TEST_F(RoomTest, AWindowOfAFewPixelsCanBeShared) {
  Guest ann(*server, u"ann"_s), bob(*server, u"bob"_s);
  const auto window = await(ffi::openVideoTrack(makeTestPicture({3, 3}, 15), {{3, 3}, true}));
  await(ann.room->publish(window, {.source = TrackSource::screenShare}));
  const auto seen = bob.receive(u"ann"_s, TrackSource::screenShare);
  ASSERT_TRUE(seen);
  std::atomic<int> pictures = 0;
  const Tap watching = seen->pictures().listen([&](const VideoFrame&) { ++pictures; });
  EXPECT_TRUE(waitUntil([&] { return pictures > 5; }));
}

TEST_F(RoomTest, WhoseCodecIsUnknownLeavesTheNextOneHisPictures) {
  Guest ann(*server, u"ann"_s), bob(*server, u"bob"_s);
  ann.publishCamera();
  ASSERT_TRUE(bob.receive(u"ann"_s, TrackSource::camera));
  server->control(u"refuse"_s, u"room"_s, u"bob"_s, {{u"sid"_s, ann.camera}});
  EXPECT_TRUE(bob.waitFor<event::TrackUnsubscribed>()) << "it would show the next one's";
  EXPECT_TRUE(bob.room->remoteParticipants().front().publications.front().refused);

  Guest cleo(*server, u"cleo"_s);
  cleo.publishCamera();
  const auto next = bob.receive(u"cleo"_s, TrackSource::camera);
  ASSERT_TRUE(next);
  await(ann.room->unpublish(ann.camera));
  ASSERT_TRUE(bob.waitFor<event::TrackUnpublished>());
  std::atomic<int> pictures = 0;
  const Tap watching = next->pictures().listen([&](const VideoFrame&) { ++pictures; });
  EXPECT_TRUE(waitUntil([&] { return pictures > 20; }));
}

TEST_F(RoomTest, NoPictureIsLostWhenPeopleAreShownAndHiddenQuickly) {
  Guest ann(*server, u"ann"_s), cleo(*server, u"cleo"_s), bob(*server, u"bob"_s);
  ann.publishCamera();
  cleo.publishCamera();
  ASSERT_TRUE(bob.receive(u"ann"_s, TrackSource::camera));
  ASSERT_TRUE(bob.receive(u"cleo"_s, TrackSource::camera));
  std::atomic<int> pictures = 0;
  for (const auto pause : {0ms, 1ms, 10ms, 40ms, 100ms, 300ms, 0ms}) {
    for (const bool shown : {false, true, false, true}) {
      bob.room->setSubscribed(ann.camera, shown);
      bob.room->setSubscribed(cleo.camera, !shown);
      waitUntil([] { return false; }, pause);
    }
    const auto track = bob.receive(u"ann"_s, TrackSource::camera);
    ASSERT_TRUE(track)
        << pause.count()
        << QJsonDocument(server->state()).toJson(QJsonDocument::Compact).toStdString();
    pictures = 0;
    const Tap watching = track->pictures().listen([&](const VideoFrame&) { ++pictures; });
    ASSERT_TRUE(waitUntil([&] { return pictures > 3; }))
        << pause.count()
        << QJsonDocument(server->state()).toJson(QJsonDocument::Compact).toStdString();
  }

  // Hidden for a while without giving the place back, while somebody else goes.
  ASSERT_TRUE(bob.receive(u"cleo"_s, TrackSource::camera));
  const Tap watching =
      bob.receive(u"ann"_s, TrackSource::camera)->pictures().listen([&](const VideoFrame&) {
        ++pictures;
      });
  bob.room->setShown(ann.camera, {});
  EXPECT_TRUE(comesToRest(pictures));
  bob.events.clear();
  bob.room->setSubscribed(cleo.camera, false);
  EXPECT_TRUE(bob.waitFor<event::TrackUnsubscribed>());
  bob.room->setShown(ann.camera, QSize());
  EXPECT_TRUE(waitUntil([&] { return pictures > 3; }));
}

// A busy server gives it away before it tells that somebody has gone.
TEST_F(RoomTest, WhoTakesThePlaceOfSomebodyIsSeen) {
  Guest ann(*server, u"ann"_s), cleo(*server, u"cleo"_s), bob(*server, u"bob"_s);
  ann.publishCamera();
  ASSERT_TRUE(bob.receive(u"ann"_s, TrackSource::camera));
  server->control(u"delayNews"_s, u"room"_s, u"ann"_s);
  server->control(u"remove"_s, u"room"_s, u"ann"_s);
  cleo.publishCamera();
  const auto camera = bob.receive(u"cleo"_s, TrackSource::camera);
  ASSERT_TRUE(camera);
  server->control(u"delayNews"_s, u"room"_s, {});
  ASSERT_TRUE(bob.waitFor<event::ParticipantDisconnected>());
  std::atomic<int> pictures = 0;
  const Tap watching = camera->pictures().listen([&](const VideoFrame& one) {
    const auto isBlack = [](QRgb pixel) { return qGray(pixel) < 30; };
    const QImage picture = one.toImage();
    if (!isBlack(picture.pixel(0, 0)) || !isBlack(picture.pixel(picture.rect().center())))
      ++pictures;
  });
  EXPECT_TRUE(waitUntil([&] { return pictures > 20; }));
}

TEST_F(RoomTest, TheServerIsAskedWhileTheProgramIsBusy) {
  Guest ann(*server, u"ann"_s), bob(*server, u"bob"_s);
  ann.publishCamera();
  const auto track = bob.receive(u"ann"_s, TrackSource::camera);
  ASSERT_TRUE(track);
  std::atomic<int> pictures = 0;
  const Tap watching = track->pictures().listen([&](const VideoFrame&) { ++pictures; });
  bob.room->setShown(ann.camera, {});
  ASSERT_TRUE(comesToRest(pictures));
  bob.room->setShown(ann.camera, QSize());
  // Nothing else happens on this thread until they come.
  const QDeadlineTimer limit(testing_kit::patience);
  while (pictures == 0 && !limit.hasExpired()) std::this_thread::sleep_for(1ms);
  EXPECT_GT(pictures, 0);
}

TEST_F(RoomTest, EverybodyKnowsWhoIsMutedAfterALostConnection) {
  Guest ann(*server, u"ann"_s), bob(*server, u"bob"_s);
  const auto isMuted = [&] {
    const Publication* const voice = bob.room->remoteParticipants().front().voice();
    return !voice || voice->muted;
  };
  for (const bool muted : {false, true}) {
    const auto microphone = ann.publishMicrophone();
    ASSERT_TRUE(waitUntil([&] { return !isMuted(); }));
    ann.events.clear();
    server->control(u"drop"_s, u"room"_s, u"ann"_s);
    for (const bool choice : {muted, !muted, muted}) await(microphone->setMuted(choice));
    ASSERT_TRUE(ann.waitFor<event::Reconnected>());
    EXPECT_TRUE(waitUntil([&] { return isMuted() == muted; })) << muted;
    EXPECT_EQ(microphone->isMuted(), muted);
    if (!muted) await(ann.room->unpublish(ann.room->localParticipant().voice()->sid));
  }

  // Nor does anybody read in between that a muted person is heard.
  const auto microphone = ann.publishMicrophone();
  ASSERT_TRUE(waitUntil([&] { return !isMuted(); }));
  await(microphone->setMuted(true));
  ASSERT_TRUE(waitUntil(isMuted));
  for (Guest* const one : {&ann, &bob}) one->events.clear();
  server->control(u"drop"_s, u"room"_s, u"ann"_s);
  ASSERT_TRUE(ann.waitFor<event::Reconnected>());
  EXPECT_TRUE(bob.waitFor<event::TrackUnpublished>());
  EXPECT_FALSE(bob.seen<event::TrackUnmuted>());
}

TEST_F(RoomTest, WhoDidNotHearThatHeWasMutedIsMutedAllTheSame) {
  Guest ann(*server, u"ann"_s), bob(*server, u"bob"_s);
  const auto microphone = ann.publishMicrophone();
  ASSERT_TRUE(bob.waitFor<event::TrackPublished>());
  server->control(u"mute"_s, u"room"_s, u"ann"_s, {{u"unheard"_s, u"true"_s}});
  ASSERT_TRUE(bob.waitFor<event::TrackMuted>());
  ASSERT_TRUE(ann.waitFor<event::Reconnected>());
  EXPECT_TRUE(microphone->isMuted());
  EXPECT_FALSE(bob.seen<event::TrackUnmuted>());
  await(microphone->setMuted(false));
  EXPECT_TRUE(bob.waitFor<event::TrackUnmuted>());
}

TEST_F(RoomTest, WhoHasAnotherAddressIsBackAlthoughHisOldLineIsDead) {
  Guest ann(*server, u"ann"_s), bob(*server, u"bob"_s);
  server->control(u"freeze"_s, u"room"_s, u"ann"_s);
  ann.room->reconnect();
  EXPECT_TRUE(ann.waitFor<event::Reconnected>());
  await(ann.room->sendData("here", {}));
  EXPECT_TRUE(bob.waitFor<event::DataReceived>());
}

TEST_F(RoomTest, WhoStopsSpeakingLosesHisMarkAndNobodyElse) {
  Guest ann(*server, u"ann"_s), cleo(*server, u"cleo"_s), bob(*server, u"bob"_s);
  const auto first = ann.publishMicrophone(), second = cleo.publishMicrophone();
  ASSERT_TRUE(bob.receive(u"ann"_s, TrackSource::microphone));
  ASSERT_TRUE(bob.receive(u"cleo"_s, TrackSource::microphone));
  const auto speak = [&](const QStringList& wanted) {
    return waitUntil([&] {
      QStringList speaking;
      for (const Participant& one : bob.room->remoteParticipants())
        if (one.isSpeaking) speaking << one.identity;
      speaking.sort();
      return speaking == wanted;
    });
  };
  for (const auto& who : {u"ann"_s, u"cleo"_s}) server->control(u"speakers"_s, u"room"_s, who);
  EXPECT_TRUE(speak({u"ann"_s, u"cleo"_s}));
  first->setEnabled(false);
  EXPECT_TRUE(speak({u"cleo"_s})) << "silence";
  await(second->setMuted(true));
  EXPECT_TRUE(speak({})) << "muted";
  await(second->setMuted(false));
  EXPECT_TRUE(speak({u"cleo"_s})) << "the server has told it already";
}

TEST_F(RoomTest, WhoBeganToSpeakBeforeHeWasReceivedIsMarked) {
  Guest bob(*server, u"bob"_s), ann(*server, u"ann"_s);
  ann.publishMicrophone();
  testing_kit::rest();  // the server tells it once
  ASSERT_TRUE(bob.receive(u"ann"_s, TrackSource::microphone));
  EXPECT_TRUE(waitUntil([&] { return bob.room->remoteParticipants().at(0).isSpeaking; }));
}

TEST_F(RoomTest, WhoWasThereStaysUntilTheConnectionIsBack) {
  QUrl way(server->url());
  testing_kit::Gate gate(way.port());
  way.setPort(gate.port());
  Guest bob(*server, u"bob"_s), ann(*server, u"ann"_s, {}, DeviceSet::synthetic, way.toString());
  auto cleo = std::make_unique<Guest>(*server, u"cleo"_s);
  bob.publishMicrophone();
  ASSERT_TRUE(ann.receive(u"bob"_s, TrackSource::microphone));
  ASSERT_TRUE(waitUntil([&] { return ann.room->remoteParticipants().size() == 2; }));
  QStringList gone;
  size_t offered = 1;
  const Tap watch = ann.room->events().listen([&](const RoomEvent& event) {
    if (const auto* one = std::get_if<event::ParticipantDisconnected>(&event))
      gone << one->identity;
    for (const Participant& one : ann.room->remoteParticipants())
      if (one.identity == u"bob") offered = std::min(offered, one.publications.size());
  });
  gate.close();
  std::this_thread::sleep_for(100ms);  // The media library has noticed before it is asked.
  ann.room->reconnect();
  cleo.reset();
  ASSERT_TRUE(waitUntil([&] {
    return std::ranges::count(bob.room->remoteParticipants(), u"cleo"_s, &Participant::identity) ==
           0;
  }));
  gate.open();
  ASSERT_TRUE(ann.waitFor<event::Reconnected>());
  testing_kit::rest();  // A second new connection would follow at once.
  EXPECT_EQ(gone, QStringList{u"cleo"_s});
  EXPECT_EQ(offered, 1u);
  EXPECT_TRUE(ann.receive(u"bob"_s, TrackSource::microphone));
  EXPECT_TRUE(waitUntil([&] { return ann.room->remoteParticipants().front().isSpeaking; }));
}

TEST_F(RoomTest, WhoLeavesOverADeadLineDoesNotComeBack) {
  Guest bob(*server, u"bob"_s);
  const auto room =
      await(bob.client->connect(server->url(), server->token(u"room"_s, u"ann"_s), {}));
  server->control(u"cut"_s, u"room"_s, u"ann"_s);
  await(room->disconnect());
  server->control(u"mend"_s, u"room"_s, u"ann"_s);
  Guest ann(*server, u"ann"_s);
  await(ann.room->sendData("here", {}));
  EXPECT_TRUE(bob.waitFor<event::DataReceived>());
  EXPECT_EQ(ann.room->connectionState(), ConnectionState::connected);
}

// The media library ends the program where a connection is closed under them.
TEST_F(RoomTest, ARoomCanEndWhileTheOwnTracksAreOnTheirWay) {
  const auto client = createMediaClient(DeviceSet::synthetic);
  for (int round = 0; round < 8; ++round) {
    const bool comeBack = round % 2, isRemoved = round % 4 < 2;
    const auto room = await(
        client->connect(server->url(), server->token(u"room"_s, u"ann"_s), {.asksToReturn = true}));
    std::vector<kit::Task<Publication>> tracks;
    tracks.push_back(room->publish(await(client->openMicrophone({})), {}));
    tracks.push_back(room->publish(await(client->openCamera({.size = {640, 360}})), {}));
    tracks.push_back(room->publish(await(client->openScreen({})), {}));
    if (comeBack) {
      for (auto& track : tracks) await(std::move(track));
      bool isBack = false;
      const Tap tap = room->events().listen([&](const RoomEvent& event) {
        isBack = isBack || std::holds_alternative<event::JoinedAnew>(event);
      });
      server->control(u"reconnect"_s, u"room"_s, u"ann"_s);
      ASSERT_TRUE(waitUntil([&] { return isBack; }));
    } else {
      ASSERT_TRUE(waitUntil([&] { return !room->localParticipant().publications.empty(); }));
    }
    if (isRemoved) {
      server->control(u"remove"_s, u"room"_s, u"ann"_s);
      EXPECT_TRUE(
          waitUntil([&] { return room->connectionState() == ConnectionState::disconnected; }));
    }
    await(room->disconnect());
  }
}

TEST_F(RoomTest, WhoIsRemovedWhileHeConnectsIsToldAtOnce) {
  const auto client = createMediaClient(DeviceSet::synthetic);
  for (const auto& [reason, problem] :
       {std::pair(DisconnectReason::participantRemoved, MediaProblem::removed),
        std::pair(DisconnectReason::roomDeleted, MediaProblem::ended)}) {
    server->control(u"removeNext"_s, {}, {},
                    {{u"reason"_s, QString::number(static_cast<int>(reason))}});
    try {
      await(client->connect(server->url(), server->token(u"room"_s, u"ann"_s), {}), 10s);
      ADD_FAILURE() << "is inside again";
    } catch (const MediaError& error) {
      EXPECT_EQ(error.problem(), problem) << error.what();
    }
  }
}

TEST_F(RoomTest, WhoIsRemovedWhileHeComesBackIsToldAtOnce) {
  for (const auto reason : {DisconnectReason::participantRemoved, DisconnectReason::roomDeleted}) {
    Guest ann(*server, u"ann"_s);
    ann.publishCamera();
    server->control(u"removeNext"_s, {}, {},
                    {{u"reason"_s, QString::number(static_cast<int>(reason))}});
    server->control(u"reconnect"_s, u"room"_s, u"ann"_s);
    ASSERT_TRUE(ann.waitFor<event::Disconnected>()) << "is inside again";
    EXPECT_EQ(ann.seen<event::Disconnected>()->reason, reason);
  }
}

TEST_F(RoomTest, SoundAndPicturesGoOnWhileTheServerRefusesTheRest) {
  QUrl way(server->url());
  testing_kit::Gate gate(way.port());
  way.setPort(gate.port());
  Guest ann(*server, u"ann"_s), bob(*server, u"bob"_s, {}, DeviceSet::synthetic, way.toString());
  std::atomic<int> ofAnn = 0, ofBob = 0;
  ann.publishCamera({320, 180});
  bob.publishCamera({320, 180});
  const auto toBob = bob.receive(u"ann"_s, TrackSource::camera);
  const auto toAnn = ann.receive(u"bob"_s, TrackSource::camera);
  ASSERT_TRUE(toBob && toAnn);
  const Tap first = toBob->pictures().listen([&](const VideoFrame&) { ++ofAnn; });
  const Tap second = toAnn->pictures().listen([&](const VideoFrame&) { ++ofBob; });
  const auto bothSee = [&] {
    ofAnn = ofBob = 0;
    return waitUntil([&] { return ofAnn > 15 && ofBob > 15; });
  };
  ASSERT_TRUE(bothSee());
  gate.close();
  ASSERT_TRUE(bob.waitFor<event::Reconnecting>());
  EXPECT_TRUE(bothSee());
  gate.open();
  ASSERT_TRUE(bob.waitFor<event::Reconnected>());
  EXPECT_TRUE(bothSee());
  EXPECT_FALSE(ann.seen<event::TrackUnpublished>() || bob.seen<event::TrackUnsubscribed>());
}

TEST_F(RoomTest, OnlyAServerThatIsTrustedIsJoined) {
  const testing_kit::Gate gate(QUrl(server->url()).port(), true);
  const QString way = u"wss://127.0.0.1:%1"_s.arg(gate.port());
  const auto usual = QSslConfiguration::defaultConfiguration();
  try {
    const Guest ann(*server, u"ann"_s, {}, DeviceSet::synthetic, way);
    ADD_FAILURE() << "joined a server that anybody could be";
  } catch (const MediaError& error) {
    EXPECT_THAT(error.what(), testing::HasSubstr("certificate"));
  }
  auto trusting = usual;
  trusting.addCaCertificate(testing_kit::Gate::certificate());
  QSslConfiguration::setDefaultConfiguration(trusting);
  const Guest ann(*server, u"ann"_s, {}, DeviceSet::synthetic, way);
  EXPECT_EQ(ann.room->connectionState(), ConnectionState::connected);
  QSslConfiguration::setDefaultConfiguration(usual);
}

TEST_F(RoomTest, WhoLeavesWhileTheServerRefusesHimIsGoneAsSoonAsItAnswers) {
  QUrl way(server->url());
  testing_kit::Gate gate(way.port());
  way.setPort(gate.port());
  Guest bob(*server, u"bob"_s);
  const auto join = [&](const QString& url) {
    return await(bob.client->connect(url, server->token(u"room"_s, u"ann"_s), {}));
  };
  const auto loseServer = [&](const MediaRoom& room) {
    gate.close();
    EXPECT_TRUE(waitUntil([&] { return room.connectionState() == ConnectionState::reconnecting; }));
  };
  const auto former = join(way.toString());
  loseServer(*former);
  await(former->disconnect());
  EXPECT_FALSE(bob.seen<event::ParticipantDisconnected>());
  gate.open();
  await(LateGoodbye::allSaid());
  ASSERT_TRUE(bob.waitFor<event::ParticipantDisconnected>());
  EXPECT_EQ(bob.seen<event::ParticipantDisconnected>()->reason, DisconnectReason::clientInitiated);

  // Whoever has gone on elsewhere meanwhile stays there.
  const auto cutOff = join(way.toString());
  loseServer(*cutOff);
  const auto present = join(server->url());
  bob.events.clear();
  await(cutOff->disconnect());
  gate.open();
  await(LateGoodbye::allSaid());
  await(present->sendData("here", {}));
  EXPECT_TRUE(bob.waitFor<event::DataReceived>());
  ASSERT_EQ(bob.room->remoteParticipants().size(), 1);
  EXPECT_EQ(bob.room->remoteParticipants().front().sid, present->localParticipant().sid);
  await(present->disconnect());
}

// The server knows him by a new sid by then, which the library has yet to tell.
TEST_F(RoomTest, WhoLeavesWhileHeJoinsAnewIsGoneAtOnce) {
  Guest ann(*server, u"ann"_s), bob(*server, u"bob"_s);
  ann.publishMicrophone();
  ASSERT_TRUE(annJoinsAnewWithout(1));
  ASSERT_TRUE(bob.waitFor<event::ParticipantDisconnected>());
  bob.events.clear();
  await(ann.room->disconnect());
  ASSERT_TRUE(bob.waitFor<event::ParticipantDisconnected>());
  EXPECT_EQ(bob.seen<event::ParticipantDisconnected>()->reason, DisconnectReason::clientInitiated);
}

TEST_F(RoomTest, NobodyCanOfferMoreThanOthersCanBear) {
  Guest ann(*server, u"ann"_s), bob(*server, u"bob"_s);
  for (int i = 0; i < 18; ++i) ann.publishMicrophone();
  await(ann.room->sendData("done", {}));
  ASSERT_TRUE(bob.waitFor<event::DataReceived>());
  const auto offered = [&] { return bob.room->remoteParticipants().front().publications.size(); };
  EXPECT_TRUE(waitUntil([&] { return offered() == 16; }));
  testing_kit::rest();
  EXPECT_EQ(offered(), 16u);
}

TEST_F(RoomTest, DataReachesThoseItIsMeantFor) {
  Guest ann(*server, u"ann"_s), bob(*server, u"bob"_s), cleo(*server, u"cleo"_s);
  await(ann.room->sendData("for bob", {.topic = u"request"_s, .destinations = {u"bob"_s}}));
  await(ann.room->sendData("for all", {.topic = u"reaction"_s}));
  ASSERT_TRUE(bob.waitFor<event::DataReceived>());
  ASSERT_TRUE(cleo.waitFor<event::DataReceived>());
  EXPECT_EQ(bob.seen<event::DataReceived>()->data, "for bob");
  EXPECT_EQ(bob.seen<event::DataReceived>()->topic, u"request"_s);
  EXPECT_EQ(bob.seen<event::DataReceived>()->identity, u"ann"_s);
  EXPECT_EQ(cleo.seen<event::DataReceived>()->data, "for all");
}

TEST_F(RoomTest, MutingClosesTheDeviceAndIsSeenByOthers) {
  Guest ann(*server, u"ann"_s), bob(*server, u"bob"_s);
  const auto microphone = ann.publishMicrophone();
  ASSERT_TRUE(bob.waitFor<event::TrackPublished>());
  const auto seenByBob = [&] {
    return bob.room->remoteParticipants().front().publications.front().muted;
  };

  std::optional<bool> openWhenTold;
  const Tap told = ann.room->events().listen([&](const RoomEvent& event) {
    if (std::get_if<event::TrackMuted>(&event)) openWhenTold = microphone->isCapturing();
  });
  await(microphone->setMuted(true));
  EXPECT_FALSE(microphone->isCapturing());
  EXPECT_EQ(openWhenTold, false) << "who hears of it may want the device";
  EXPECT_TRUE(waitUntil([&] { return seenByBob(); }));
  await(microphone->setMuted(false));
  EXPECT_TRUE(microphone->isCapturing());
  EXPECT_TRUE(waitUntil([&] { return !seenByBob(); }));

  // Quick changes of mind end as the last one says.
  for (const bool muted : {true, false, true, false}) {
    await(microphone->setMuted(muted));
    EXPECT_EQ(ann.room->localParticipant().publications.front().muted, muted);
  }
  waitUntil([] { return false; }, 300ms);
  EXPECT_TRUE(microphone->isCapturing());
  EXPECT_FALSE(microphone->isMuted());

  // The host mutes ann.
  server->control(u"mute"_s, u"room"_s, u"ann"_s);
  EXPECT_TRUE(waitUntil([&] { return microphone->isMuted(); }));
  EXPECT_FALSE(microphone->isCapturing());
  EXPECT_TRUE(ann.room->localParticipant().publications.front().muted);
}

// Rare for one of them, so many do it at once.
TEST_F(RoomTest, QuickChangesOfMindReachTheOthersInTheirOrder) {
  Guest ann(*server, u"ann"_s), bob(*server, u"bob"_s);
  std::vector<std::shared_ptr<LocalTrack>> microphones;
  for (int i = 0; i < 12; ++i) microphones.push_back(ann.publishMicrophone());
  const auto seenMuted = [&] {
    return std::ranges::count(bob.room->remoteParticipants().front().publications, true,
                              &Publication::muted);
  };
  for (int round = 0; round < 12; ++round) {
    const bool muted = round % 2 == 0;
    for (const auto& microphone : microphones)
      for (const bool choice : {muted, !muted, muted}) await(microphone->setMuted(choice));
    EXPECT_TRUE(waitUntil([&] { return seenMuted() == (muted ? 12 : 0); })) << "round " << round;
  }
}

TEST_F(RoomTest, ALostConnectionComesBackWithItsMedia) {
  Guest ann(*server, u"ann"_s), bob(*server, u"bob"_s);
  ann.publishCamera();
  const auto video = bob.receive(u"ann"_s, TrackSource::camera);
  ASSERT_TRUE(video);
  std::atomic<int> pictures = 0;
  const Tap watching = video->pictures().listen([&](const VideoFrame&) { ++pictures; });

  server->control(u"drop"_s, u"room"_s, u"bob"_s);
  ASSERT_TRUE(bob.waitFor<event::Reconnecting>());
  ASSERT_TRUE(bob.waitFor<event::Reconnected>());
  EXPECT_EQ(bob.room->connectionState(), ConnectionState::connected);
  pictures = 0;
  EXPECT_TRUE(waitUntil([&] { return pictures > 5; }));

  // A full reconnect publishes the camera anew.
  const QString former = ann.camera;
  server->control(u"reconnect"_s, u"room"_s, u"ann"_s);
  ASSERT_TRUE(ann.waitFor<event::Reconnected>());
  ASSERT_TRUE(waitUntil([&] {
    const auto* camera = ann.room->localParticipant().publication(TrackSource::camera);
    return camera && camera->sid != former;
  }));
  const auto again = bob.receive(u"ann"_s, TrackSource::camera);
  ASSERT_TRUE(again);
  pictures = 0;
  const Tap watchingAgain = again->pictures().listen([&](const VideoFrame&) { ++pictures; });
  EXPECT_TRUE(waitUntil([&] { return pictures > 5; }));
}

// The answer can be quicker than the last of the events that tell of the new connection.
TEST_F(RoomTest, WhoIsConfirmedAtOnceSendsEachTrackOnce) {
  Guest bob(*server, u"bob"_s);
  const auto room = await(bob.client->connect(server->url(), server->token(u"room"_s, u"ann"_s),
                                              {.asksToReturn = true}));
  int confirmed = 0;
  const Tap tap = room->events().listen([&](const RoomEvent& event) {
    if (!std::holds_alternative<event::JoinedAnew>(event)) return;
    ++confirmed;
    room->confirmReturn();
  });
  const auto camera = await(bob.client->openCamera({.size = {320, 180}}));
  const QString former = await(room->publish(camera, {.source = TrackSource::camera})).sid;
  server->control(u"reconnect"_s, u"room"_s, u"ann"_s);
  ASSERT_TRUE(waitUntil([&] {
    const auto* const own = room->localParticipant().publication(TrackSource::camera);
    return own && own->sid != former && room->connectionState() == ConnectionState::connected;
  }));
  const auto video = bob.receive(u"ann"_s, TrackSource::camera);
  ASSERT_TRUE(video);
  std::atomic<int> pictures = 0;
  const Tap watching = video->pictures().listen([&](const VideoFrame&) { ++pictures; });
  EXPECT_TRUE(waitUntil([&] { return pictures > 5; }));
  EXPECT_EQ(confirmed, 1);
  EXPECT_EQ(room->localParticipant().publications.size(), 1u);
  await(room->disconnect());
}

TEST_F(RoomTest, WhoeverJoinsAnewIsNotBackBeforeHeIsConfirmed) {
  Guest ann(*server, u"ann"_s);
  const auto room = await(ann.client->connect(server->url(), server->token(u"room"_s, u"bob"_s),
                                              {.asksToReturn = true}));
  QStringList told;
  const Tap tap = room->events().listen([&](const RoomEvent& event) {
    if (std::holds_alternative<event::JoinedAnew>(event)) told += u"joined"_s;
    if (std::holds_alternative<event::Reconnected>(event)) told += u"back"_s;
  });
  server->control(u"reconnect"_s, u"room"_s, u"bob"_s);
  ASSERT_TRUE(waitUntil([&] { return !told.isEmpty(); }));
  EXPECT_EQ(told, QStringList{u"joined"_s});
  await(room->disconnect());
}

TEST_F(RoomTest, ATrackThatDoesNotComeBackWithTheConnectionIsGone) {
  Guest ann(*server, u"ann"_s), bob(*server, u"bob"_s);
  const auto camera = ann.publishCamera();
  const auto microphone = ann.publishMicrophone();
  server->control(u"ignoreTracks"_s, u"room"_s, {});
  server->control(u"reconnect"_s, u"room"_s, u"ann"_s);
  ASSERT_TRUE(ann.waitFor<event::Reconnected>());
  server->control(u"ignoreTracks"_s, u"room"_s, {}, {{u"ignored"_s, u"false"_s}});
  ASSERT_TRUE(ann.seen<event::LocalTrackUnpublished>());
  EXPECT_TRUE(ann.seen<event::LocalTrackUnpublished>()->isLost);
  EXPECT_TRUE(ann.room->localParticipant().publications.empty());

  // The devices still run, and can be published by hand.
  EXPECT_TRUE(camera->isCapturing() && microphone->isCapturing());
  await(ann.room->publish(camera, {.source = TrackSource::camera}));
  const auto video = bob.receive(u"ann"_s, TrackSource::camera);
  ASSERT_TRUE(video);
  std::atomic<int> pictures = 0;
  const Tap watching = video->pictures().listen([&](const VideoFrame&) { ++pictures; });
  EXPECT_TRUE(waitUntil([&] { return pictures > 5; }));
}

TEST_F(RoomTest, WhatIsEndedWhileTheConnectionComesBackStaysAway) {
  Guest ann(*server, u"ann"_s), bob(*server, u"bob"_s);
  ann.publishCamera();
  ann.publishMicrophone();
  ASSERT_TRUE(annJoinsAnewWithout(2));
  await(ann.room->unpublish(ann.camera));
  server->control(u"holdTracks"_s, u"room"_s, {}, {{u"held"_s, u"false"_s}});
  ASSERT_TRUE(ann.waitFor<event::Reconnected>());
  const auto held = [] {
    int tracks = 0;
    for (const auto& peer : server->state()[0][u"peers"_s].toArray())
      tracks += static_cast<int>(peer[u"tracks"_s].toArray().size());
    return tracks;
  };
  EXPECT_TRUE(waitUntil([&] { return held() == 1; }));
  EXPECT_EQ(ann.room->localParticipant().publications.size(), 1u);
}

// The server tells it once, and the last tracks can come back later.
TEST_F(RoomTest, HowGoodANewConnectionIsStaysKnown) {
  Guest ann(*server, u"ann"_s), bob(*server, u"bob"_s);
  ann.publishCamera();
  ASSERT_TRUE(annJoinsAnewWithout(1));
  server->control(u"quality"_s, u"room"_s, u"ann"_s, {{u"quality"_s, u"good"_s}});
  const auto network = [&] { return ann.room->localParticipant().quality; };
  ASSERT_TRUE(waitUntil([&] { return network() == ConnectionQuality::good; }));
  server->control(u"holdTracks"_s, u"room"_s, {}, {{u"held"_s, u"false"_s}});
  ASSERT_TRUE(waitUntil([&] {
    const auto* const camera = ann.room->localParticipant().publication(TrackSource::camera);
    return camera && camera->sid != ann.camera;
  }));
  EXPECT_EQ(network(), ConnectionQuality::good);
}

TEST_F(RoomTest, TheServersWordCounts) {
  Guest ann(*server, u"ann"_s);
  server->control(u"permission"_s, u"room"_s, u"ann"_s, {{u"sources"_s, u"microphone"_s}});
  ASSERT_TRUE(ann.waitFor<event::PermissionsChanged>());
  EXPECT_FALSE(ann.room->localParticipant().permissions.allows(TrackSource::camera));
  EXPECT_THROW(ann.publishCamera(), MediaError);
  EXPECT_NO_THROW(ann.publishMicrophone());

  server->control(u"recording"_s, u"room"_s, {});
  EXPECT_TRUE(ann.waitFor<event::RecordingChanged>());
  server->control(u"speakers"_s, u"room"_s, u"ann"_s);
  EXPECT_TRUE(waitUntil([&] { return ann.room->localParticipant().isSpeaking; }));

  const auto network = [&] { return ann.room->localParticipant().quality; };
  EXPECT_TRUE(waitUntil([&] { return network() == ConnectionQuality::excellent; }));
  server->control(u"quality"_s, u"room"_s, u"ann"_s, {{u"quality"_s, u"poor"_s}});
  EXPECT_TRUE(waitUntil([&] { return network() == ConnectionQuality::poor; }));
  server->control(u"quality"_s, u"room"_s, u"ann"_s, {{u"quality"_s, u"good"_s}});
  EXPECT_TRUE(waitUntil([&] { return network() == ConnectionQuality::good; }));
  server->control(u"quality"_s, u"room"_s, u"ann"_s, {{u"quality"_s, u"lost"_s}});
  EXPECT_TRUE(waitUntil([&] { return network() == ConnectionQuality::poor; }));

  server->control(u"remove"_s, u"room"_s, u"ann"_s);
  ASSERT_TRUE(ann.waitFor<event::Disconnected>());
  EXPECT_EQ(ann.seen<event::Disconnected>()->reason, DisconnectReason::participantRemoved);
  EXPECT_EQ(ann.room->connectionState(), ConnectionState::disconnected);
  EXPECT_THROW(await(ann.room->sendData("late", {})), MediaError);

  try {
    await(ann.client->connect(server->url(), u"no.valid.token"_s, {}));
    ADD_FAILURE() << "joined with a bad token";
  } catch (const MediaError& error) {
    EXPECT_THAT(error.what(), testing::HasSubstr("401"));
  }
}

TEST_F(RoomTest, OlderServersAreJoinedWithTwoConnections) {
  for (const QString& status : {u"404 Not Found"_s, u"400 Bad Request"_s, u"503 Unavailable"_s}) {
    server->control(u"refuseSingle"_s, {}, {}, {{u"status"_s, status}});
    Guest ann(*server, u"ann"_s), bob(*server, u"bob"_s);
    ann.publishMicrophone();
    EXPECT_TRUE(bob.receive(u"ann"_s, TrackSource::microphone)) << status.toStdString();
  }
  server->control(u"refuseSingle"_s, {}, {});
}

int countOf(const char* folder) {
  using Entries = std::filesystem::directory_iterator;
  return static_cast<int>(std::distance(Entries(folder), Entries()));
}

TEST_F(RoomTest, IsFoundBehindADeadAddressAndBehindAProxy) {
  QUrl url(server->url());
  const auto client = createMediaClient(DeviceSet::synthetic);
  const auto joins = [&](const QString& host) {
    url.setHost(host);
    const auto room = await(client->connect(url.toString(), server->token(u"r"_s, u"ann"_s), {}));
    const bool isIn = room->connectionState() == ConnectionState::connected;
    await(room->disconnect());
    return isIn;
  };
  if (const testing_kit::DeafAddress deaf(url.port()); deaf.isPossible())
    EXPECT_TRUE(joins(deaf.name()));
  const testing_kit::OnlyWayOut proxy;
  EXPECT_TRUE(joins(u"meet.test"_s));
  EXPECT_TRUE(proxy.asked.contains(u"meet.test:%1"_s.arg(url.port())));
}

// An encoder of large pictures works with several threads.
TEST_F(RoomTest, WhatIsNoLongerSentNeedsNoEncoder) {
  if (std::thread::hardware_concurrency() < 3) GTEST_SKIP() << "too few processors";
  const auto encoding = [] { return threadsNamed("VideoEncoderQue"); };
  Guest ann(*server, u"ann"_s);
  ann.publishCamera({1920, 1080});
  EXPECT_TRUE(waitUntil([&] { return encoding() > 1; }));
  await(ann.room->unpublish(ann.camera));
  EXPECT_TRUE(waitUntil([&] { return encoding() <= 1; })) << encoding();

  // Most of the pictures are left out, and the last one must not be among them.
  const PublishOptions slow{.simulcast = false, .maxBitrate = 1'000'000, .maxFrameRate = 10};
  for (int ended = 2; ended <= 4; ++ended) {
    const auto camera = await(ann.client->openCamera({.size = {960, 540}}));
    const QString sid = await(ann.room->publish(camera, slow)).sid;
    EXPECT_TRUE(waitUntil([&] { return encoding() > ended; }));
    waitUntil([] { return false; }, 300ms);
    await(ann.room->unpublish(sid));
    EXPECT_TRUE(waitUntil([&] { return encoding() <= ended; })) << encoding();
  }
}

TEST_F(RoomTest, ManyMeetingsLeaveNothingBehind) {
  for (int i = 0; i < 3; ++i) Guest(*server, u"ann"_s).publishMicrophone();
  const auto threads = [] { return countOf("/proc/self/task"); };
  const auto files = [] { return countOf("/proc/self/fd"); };
  testing_kit::rest();  // the last of them end by themselves
  const int threadsBefore = threads(), filesBefore = files();
  for (int i = 0; i < 10; ++i) {
    Guest bob(*server, u"bob"_s);
    bob.publishMicrophone();
    Guest ann(*server, u"ann"_s);
    ann.publishMicrophone();
    EXPECT_TRUE(ann.receive(u"bob"_s, TrackSource::microphone));
  }
  EXPECT_TRUE(waitUntil([&] { return threads() <= threadsBefore + 1; })) << threads();
  EXPECT_TRUE(waitUntil([&] { return files() <= filesBefore + 2; })) << files();
}

}  // namespace

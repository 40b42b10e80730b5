#include "platform/sound/sound_server.h"
#include "services/sounds/ringtone_service.h"
#include "services/sounds/ui_sound_service.h"
#include "testing/sound_hardware.h"
#include "testing/testing.h"

#include <QFile>
#include <QtEndian>

using namespace Qt::StringLiterals;
using namespace services;
using testing::ElementsAre;
using testing::IsEmpty;
using testing_kit::await;
using testing_kit::waitUntil;

namespace {

// Writes down what it is asked; loading and playing end when the test says so.
struct FakePlayer final : AudioPlayer {
  QStringList calls;
  kit::Completer<> loaded;
  kit::Completer<> ended;

  kit::Task<> load(QString asset) override {
    calls += u"load "_s + asset.section(u'/', -1);
    const auto now = loaded;
    co_await now;
  }
  void setLooping(bool on) override { calls += on ? u"loop"_s : u"once"_s; }
  kit::Task<> play() override {
    calls += u"play"_s;
    const auto now = ended;
    co_await now;
  }
  void stop() override {
    calls += u"stop"_s;
    std::exchange(ended, {}).complete();
  }
};

struct SoundsTest : testing::Test {
  QList<std::shared_ptr<FakePlayer>> players;
  MakeAudioPlayer makePlayer = [this] {
    players += std::make_shared<FakePlayer>();
    return players.back();
  };
};

TEST_F(SoundsTest, ASoundIsLoadedOnceAndPlayedEachTime) {
  UiSoundService sounds(makePlayer);
  auto first = sounds.playHandRaise();
  auto second = sounds.playHandRaise();
  ASSERT_EQ(players.size(), 1);
  players[0]->loaded.complete();
  EXPECT_THAT(players[0]->calls, ElementsAre(u"load hand_raise.wav"_s, u"play"_s, u"play"_s));
  EXPECT_FALSE(first.done());
  players[0]->stop();
  EXPECT_TRUE(first.done() && second.done());
}

TEST_F(SoundsTest, ASoundThatCannotBeLoadedIsLoggedOnce) {
  const testing_kit::LogLines log;
  UiSoundService sounds(makePlayer);
  auto first = sounds.playNotification();
  players[0]->loaded.fail(std::runtime_error("no such file"));
  await(std::move(first));
  await(sounds.playNotification());
  EXPECT_THAT(log.lines, ElementsAre(u"UiSoundService: failed to load "
                                     "assets/sounds/notification.wav: no such file"_s));
  EXPECT_EQ(players.size(), 1);
}

TEST_F(SoundsTest, ASilentRingNeedsNoPlayer) {
  RingtoneService ringtone(makePlayer);
  ringtone.start(false);
  ringtone.stop();
  EXPECT_THAT(players, IsEmpty());
}

TEST_F(SoundsTest, ARingThatEndedWhileLoadingStaysSilent) {
  RingtoneService ringtone(makePlayer);
  ringtone.start(true);
  ringtone.stop();
  players[0]->loaded.complete();
  EXPECT_FALSE(players[0]->calls.contains(u"play"_s));
}

TEST_F(SoundsTest, OfTwoRingsOnlyTheSecondPlays) {
  RingtoneService ringtone(makePlayer);
  ringtone.start(true);
  ringtone.start(true);
  players[0]->loaded.complete();
  EXPECT_EQ(players[0]->calls.count(u"play"_s), 1);
  EXPECT_LT(players[0]->calls.indexOf(u"loop"_s), players[0]->calls.indexOf(u"play"_s));
}

// The real player, on machines with and without a sound card.
TEST(AudioPlayerTest, LoadsEverySoundAndRefusesAMissingOne) {
  kit::Container container;
  const auto make = container.read(makeAudioPlayerProvider);
  for (const auto* name : {"hand_raise", "notification", "recording_on", "ringtone"})
    EXPECT_NO_THROW(await(make()->load(u"assets/sounds/%1.wav"_s.arg(QLatin1StringView(name)))));
  EXPECT_THROW(await(make()->load(u"assets/sounds/none.wav"_s)), std::runtime_error);
}

// A sound that was played often plays again, and where people chose to hear it.
TEST(AudioPlayerTest, PlaysAgainAndAgainOnTheChosenSpeaker) {
  testing_kit::SoundHardware hardware;
  const QString headset = testing_kit::SoundHardware::speaker(u"headset"_s);
  const auto server = platform::SoundServer::shared();
  server->setSpeaker(headset);
  kit::Container container;
  const auto player = container.read(makeAudioPlayerProvider)();
  await(player->load(u"assets/sounds/notification.wav"_s));
  testing_kit::Ears laptop(testing_kit::SoundHardware::speaker(u"laptop"_s)), ears(headset);
  for (int time = 1; time <= 6; ++time) {
    await(player->play());
    EXPECT_TRUE(waitUntil([&] { return ears.soundCount() == time; })) << time << ears.report();
  }
  EXPECT_EQ(laptop.soundCount(), 0);

  player->setLooping(true);
  auto ringing = player->play();
  EXPECT_TRUE(waitUntil([&] { return ears.soundCount() == 8; })) << ears.report();
  player->stop();
  EXPECT_TRUE(ringing.done());
  EXPECT_TRUE(waitUntil([&] { return ears.isSilent(0.5); }));
}

// Nobody should jump: 16-bit samples that stay 12 dB below full scale and end in silence.
TEST(SoundFilesTest, AreQuietAndEndSoftly) {
  for (const auto* name : {"hand_raise", "notification", "recording_on", "ringtone"}) {
    SCOPED_TRACE(name);
    QFile file(u":/assets/sounds/%1.wav"_s.arg(QLatin1StringView(name)));
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    const QByteArray samples = file.readAll().mid(44);
    int loudest = 0;
    int last = 0;
    for (qsizetype i = 0; i + 1 < samples.size(); i += 2) {
      last = std::abs(qFromLittleEndian<qint16>(samples.constData() + i));
      loudest = std::max(loudest, last);
    }
    EXPECT_GT(loudest, 3000);
    EXPECT_LT(loudest, 8231);
    EXPECT_LT(last, 40);
  }
}

}  // namespace

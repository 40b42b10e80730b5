// Loudspeakers and microphones on virtual hardware, as two people in a meeting hear each other.
#include <atomic>

#include <dlfcn.h>

#include <QElapsedTimer>

#include <pulse/pulseaudio.h>

#include "guest.h"
#include "platform/sound/sound_stream.h"
#include "testing/sound_hardware.h"

using namespace Qt::StringLiterals;
using namespace media;
using testing_kit::await;
using testing_kit::Ears;
using testing_kit::Hearing;
using testing_kit::Player;
using testing_kit::SoundHardware;
using testing_kit::waitUntil;

namespace {

const QString laptop = u"laptop"_s, headset = u"headset"_s;

// --- Jacks, which virtual hardware has not: these functions take the place of the library's ---

std::atomic<bool> isHeadsetPluggedIn = true;

template <typename Port, typename Info>
pa_operation* listWithJacks(const char* name, pa_context* context,
                            void (*tell)(pa_context*, const Info*, int, void*), void* user) {
  struct Listener {
    decltype(tell) tell;
    void* user;
  };
  const auto tellWithJack = [](pa_context* context, const Info* info, int end, void* user) {
    const auto* const listener = static_cast<Listener*>(user);
    if (end) {
      listener->tell(context, info, end, listener->user);
      delete listener;
      return;
    }
    const bool isEmpty = !isHeadsetPluggedIn && QByteArray(info->name).contains("headset");
    Port jack{};
    jack.available = isEmpty ? PA_PORT_AVAILABLE_NO : PA_PORT_AVAILABLE_UNKNOWN;
    Port* jacks[] = {&jack};
    Info withJack = *info;
    withJack.ports = jacks;
    withJack.n_ports = 1;
    listener->tell(context, &withJack, end, listener->user);
  };
  using List = pa_operation* (*)(pa_context*, decltype(tell), void*);
  const auto list = reinterpret_cast<List>(::dlsym(RTLD_NEXT, name));
  return list(context, tellWithJack, new Listener{tell, user});
}

}  // namespace

pa_operation* pa_context_get_sink_info_list(pa_context* context, pa_sink_info_cb_t tell,
                                            void* user) {
  return listWithJacks<pa_sink_port_info>(__func__, context, tell, user);
}
pa_operation* pa_context_get_source_info_list(pa_context* context, pa_source_info_cb_t tell,
                                              void* user) {
  return listWithJacks<pa_source_port_info>(__func__, context, tell, user);
}

namespace {

// Ann uses the virtual hardware; Ben has a tone.
class SoundDevicesTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    hardware = std::make_unique<SoundHardware>();
    missing = media_test::whyNoMedia();
    if (missing.empty()) server = std::make_unique<media_test::MediaServer>();
  }
  static void TearDownTestSuite() {
    server.reset();
    hardware.reset();
  }

  void SetUp() override {
    if (!server) GTEST_SKIP() << missing;
    ann.emplace(*server, u"ann"_s, QString(), DeviceSet::computer);
    ben.emplace(*server, u"ben"_s);
  }

  bool annSees(const QString& device) const {
    return std::ranges::any_of(ann->client->devices(),
                               [&](const Device& one) { return one.id == device; });
  }

  // Whether Ben's tone comes from one of her loudspeakers.
  static testing::AssertionResult annHears(const QString& set, double seconds = 0.5) {
    const Ears ears(SoundHardware::speaker(set));
    const bool isHeard = waitUntil([&] { return ears.isTone(bensTone, seconds); });
    return (isHeard ? testing::AssertionSuccess() : testing::AssertionFailure()) << ears.report();
  }
  // What comes from her microphone; 0 is silence. He listens only meanwhile, as his loudspeaker is
  // hers.
  testing::AssertionResult benHears(double hertz) {
    const auto track = ben->receive(u"ann"_s, TrackSource::microphone);
    if (!track) return testing::AssertionFailure() << "no microphone";
    Hearing ears;
    const Tap tap = track->sound().listen([&](const AudioFrame& frame) { ears.take(frame); });
    const bool isHeard =
        waitUntil([&] { return hertz ? ears.isTone(hertz, 0.5) : ears.isSilent(0.5); });
    ben->room->setSubscribed(ann->microphone, false);
    ben->waitFor<event::TrackUnsubscribed>();
    ben->events.clear();
    return (isHeard ? testing::AssertionSuccess() : testing::AssertionFailure()) << ears.report();
  }

  static constexpr double bensTone = 440;
  // A steady tone would count as noise.
  const MicrophoneOptions untreated{SoundHardware::microphone(laptop), false, false, false, false};
  static inline std::unique_ptr<SoundHardware> hardware;
  static inline std::unique_ptr<media_test::MediaServer> server;
  static inline std::string missing;
  std::optional<Guest> ann, ben;
};

TEST_F(SoundDevicesTest, OthersAreHeardWithoutAGapUntilTheyMute) {
  Ears ears(SoundHardware::speaker(laptop));
  const auto tone = ben->publishMicrophone();
  ASSERT_TRUE(ann->receive(u"ben"_s, TrackSource::microphone));
  EXPECT_TRUE(waitUntil([&] { return ears.isTone(bensTone, 3); })) << ears.report();
  await(tone->setMuted(true));
  EXPECT_TRUE(waitUntil([&] { return ears.isSilent(0.5); })) << ears.report();
}

TEST_F(SoundDevicesTest, TheMicrophoneIsHeardUntilItIsMuted) {
  const auto microphone = ann->publishMicrophone(untreated);
  EXPECT_TRUE(benHears(SoundHardware::tone(laptop)));
  await(microphone->setMuted(true));
  EXPECT_TRUE(benHears(0));

  int steps = 0;
  const Tap own = microphone->sound().listen([&](const AudioFrame&) { ++steps; });
  testing_kit::rest();
  EXPECT_EQ(steps, 0) << "the device is closed";
}

// The sound server keeps it running for a while, and remembers what it hears.
TEST_F(SoundDevicesTest, WhatIsSaidBeforeAnUnmuteIsNotHeard) {
  const auto microphone = await(ann->client->openMicrophone(untreated));
  std::atomic<int> steps = 0;
  const Tap own = microphone->sound().listen([&](const AudioFrame&) { ++steps; });
  await(microphone->setMuted(true));
  testing_kit::rest();
  steps = 0;
  QElapsedTimer sinceUnmute;
  sinceUnmute.start();
  await(microphone->setMuted(false));
  EXPECT_TRUE(waitUntil([&] { return steps >= 20; }));
  EXPECT_GE(sinceUnmute.elapsed(), 190);
}

// A steady tone is noise, and not made louder once the microphone knows it.
TEST_F(SoundDevicesTest, TheMicrophoneStillKnowsItsLevelAfterAMute) {
  MicrophoneOptions options = untreated;
  options.autoGainControl = true;
  hardware->control({u"set-source-volume"_s, options.deviceId, u"25%"_s});
  const auto microphone = await(ann->client->openMicrophone(options));
  std::atomic<int> steps = 0, loudest = 0;
  const Tap own = microphone->sound().listen([&](const AudioFrame& frame) {
    loudest = std::max<int>(loudest, *std::ranges::max_element(frame));
    ++steps;
  });
  const auto loudness = [&] {
    loudest = steps = 0;
    waitUntil([&] { return steps >= 30; });
    return loudest.load();
  };
  const int unknown = loudness();
  EXPECT_TRUE(waitUntil([&] { return loudness() < unknown / 2; }));
  await(microphone->setMuted(true));
  await(microphone->setMuted(false));
  EXPECT_LT(loudness(), unknown / 2);
  hardware->control({u"set-source-volume"_s, options.deviceId, u"100%"_s});
}

TEST_F(SoundDevicesTest, AnotherDeviceTakesOverWhenOneIsUnplugged) {
  const QString speaker = SoundHardware::speaker(headset);
  ben->publishMicrophone();
  ASSERT_TRUE(ann->receive(u"ben"_s, TrackSource::microphone));
  ann->publishMicrophone({SoundHardware::microphone(headset), false, false, false, false});
  await(ann->client->selectAudioOutput(speaker));
  EXPECT_TRUE(annHears(headset));
  EXPECT_TRUE(benHears(SoundHardware::tone(headset)));

  bool isTold = false;
  const Tap changes = ann->client->deviceChanges().listen(
      [&](const std::vector<Device>&) { isTold = !annSees(speaker); });
  hardware->unplug(headset);
  EXPECT_TRUE(waitUntil([&] { return isTold; }));
  EXPECT_TRUE(annHears(laptop));
  EXPECT_TRUE(benHears(SoundHardware::tone(laptop)));
  EXPECT_THROW(await(ann->client->selectAudioOutput(speaker)), MediaError);
  EXPECT_THROW(await(ann->client->openMicrophone({SoundHardware::microphone(headset)})),
               MediaError);

  // What was chosen is used again as soon as it is back, and stays in use.
  hardware->plug(headset);
  EXPECT_TRUE(annHears(headset));
  EXPECT_TRUE(benHears(SoundHardware::tone(headset)));
  for (const QString& set : {headset, laptop})
    hardware->control({u"set-default-source"_s, SoundHardware::microphone(set)});
  EXPECT_TRUE(benHears(SoundHardware::tone(headset)));
}

// Many computers have a device for each of their jacks.
TEST_F(SoundDevicesTest, AJackWithNothingPluggedInIsNoDevice) {
  const QString speaker = SoundHardware::speaker(headset),
                microphone = SoundHardware::microphone(headset);
  const auto offers = [&](bool offered) {
    return waitUntil([&] { return annSees(speaker) == offered && annSees(microphone) == offered; });
  };
  const auto setDefaults = [](const QString& sink, const QString& source) {
    hardware->control({u"set-default-sink"_s, sink});
    hardware->control({u"set-default-source"_s, source});
  };
  EXPECT_TRUE(offers(true));
  isHeadsetPluggedIn = false;
  hardware->plug(u"dock"_s);  // the server tells of it
  EXPECT_TRUE(offers(false));
  setDefaults(speaker, microphone);
  EXPECT_TRUE(offers(true)) << "the system uses them all the same";
  setDefaults(SoundHardware::speaker(laptop), SoundHardware::speaker(laptop) + u".monitor"_s);
  EXPECT_TRUE(waitUntil([&] { return !annSees(speaker) && annSees(microphone); }))
      << "the system has found no microphone at all";
  setDefaults(SoundHardware::speaker(laptop), SoundHardware::microphone(laptop));
  EXPECT_TRUE(offers(false));
  isHeadsetPluggedIn = true;
  hardware->unplug(u"dock"_s);
  EXPECT_TRUE(offers(true));
}

TEST_F(SoundDevicesTest, TheSystemsMicrophoneIsFollowed) {
  ann->publishMicrophone({{}, false, false, false, false});
  EXPECT_TRUE(benHears(SoundHardware::tone(laptop)));
  hardware->control({u"set-default-source"_s, SoundHardware::microphone(headset)});
  EXPECT_TRUE(benHears(SoundHardware::tone(headset)));
  hardware->control({u"set-default-source"_s, SoundHardware::microphone(laptop)});
}

TEST_F(SoundDevicesTest, TheSystemsLoudspeakerIsFollowed) {
  ben->publishMicrophone();
  ASSERT_TRUE(ann->receive(u"ben"_s, TrackSource::microphone));
  EXPECT_TRUE(annHears(laptop));
  hardware->control({u"set-default-sink"_s, SoundHardware::speaker(headset)});
  EXPECT_TRUE(annHears(headset));
  hardware->control({u"set-default-sink"_s, SoundHardware::speaker(laptop)});
}

// A key of the keyboard mutes the device, the system's mixer often only the program.
TEST_F(SoundDevicesTest, WhatTheSystemMutesIsKnownAndSwitchedOnAgain) {
  const QString device = SoundHardware::microphone(laptop),
                speaker = SoundHardware::speaker(laptop);
  const auto tells = [&](const QString& id, bool muted) {
    return waitUntil([&] {
      const auto devices = ann->client->devices();
      return std::ranges::find(devices, id, &Device::id)->muted == muted;
    });
  };
  ann->publishMicrophone({{}, false, false, false, false});
  const auto stream = [] {
    return hardware->control({u"list"_s, u"short"_s, u"source-outputs"_s}).section(u'\t', 0, 0);
  };
  for (const QStringList& mute : {QStringList{u"set-source-mute"_s, device},
                                  QStringList{u"set-source-output-mute"_s, stream()}}) {
    SCOPED_TRACE(mute.front().toStdString());
    hardware->control(mute + QStringList{u"1"_s});
    EXPECT_TRUE(tells(device, true));
    EXPECT_TRUE(benHears(0));
    ann->client->unmuteMicrophone({});
    EXPECT_TRUE(tells(device, false));
    EXPECT_TRUE(benHears(SoundHardware::tone(laptop)));
  }
  for (const bool muted : {true, false}) {
    hardware->control({u"set-sink-mute"_s, speaker, QString::number(muted)});
    EXPECT_TRUE(tells(speaker, muted));
  }
}

// The server remembers what people did to a program's last stream.
TEST_F(SoundDevicesTest, WhoWasOnceMutedInTheMixerIsHeardNextTime) {
  const auto microphone = ann->publishMicrophone(untreated);
  hardware->control(
      {u"set-source-output-mute"_s,
       hardware->control({u"list"_s, u"short"_s, u"source-outputs"_s}).section(u'\t', 0, 0),
       u"1"_s});
  EXPECT_TRUE(benHears(0));
  await(microphone->restart());
  EXPECT_TRUE(benHears(SoundHardware::tone(laptop)));
}

// A desktop shows for how long somebody records.
TEST_F(SoundDevicesTest, AMicrophoneThatIsClosedWhileItOpensDoesNotStayOpen) {
  const auto record = [] {
    return std::make_unique<platform::SoundStream>(QString(), platform::SoundFormat(),
                                                   [](std::span<int16_t>) {});
  };
  // The server does one thing after the other: with the last one, the first ones are open, too.
  for (int i = 0; i < 3; ++i) record();
  auto last = record();
  ASSERT_TRUE(waitUntil([&] { return last->opening().done(); }));
  last.reset();
  EXPECT_TRUE(waitUntil([] {
    return hardware->control({u"list"_s, u"short"_s, u"source-outputs"_s}).isEmpty();
  }));
}

// The browser view plays its films in a process of its own.
TEST_F(SoundDevicesTest, AllThatTheProgramPlaysGoesToTheChosenSpeaker) {
  const auto isHeard = [](const QString& set) {
    const Ears ears(SoundHardware::speaker(set));
    const bool isTone = waitUntil([&] { return ears.isTone(Player::hertz, 0.5); });
    return (isTone ? testing::AssertionSuccess() : testing::AssertionFailure()) << ears.report();
  };
  const auto choose = [&](const QString& id) { await(ann->client->selectAudioOutput(id)); };
  std::optional<Player> film(Player::Sound::tone);
  EXPECT_TRUE(isHeard(laptop));
  choose(SoundHardware::speaker(headset));
  EXPECT_TRUE(isHeard(headset));
  hardware->unplug(headset);
  EXPECT_TRUE(isHeard(laptop));
  hardware->plug(headset);
  EXPECT_TRUE(isHeard(headset));
  film.emplace(Player::Sound::tone);
  EXPECT_TRUE(isHeard(headset));
  choose({});
  EXPECT_TRUE(isHeard(laptop));

  // Whoever moves it in the system's mixer has it his way, until he chooses here.
  for (const auto* const time : {"first", "second"}) {
    SCOPED_TRACE(time);
    const QString streams = hardware->control({u"list"_s, u"short"_s, u"sink-inputs"_s});
    hardware->control(
        {u"move-sink-input"_s, streams.section(u'\t', 0, 0), SoundHardware::speaker(headset)});
    EXPECT_TRUE(isHeard(headset));
    choose(SoundHardware::speaker(laptop));
    EXPECT_TRUE(isHeard(laptop));
  }

  // What others play stays where it is.
  film.emplace(Player::Sound::talk);
  const Player music(Player::Sound::tone, Player::StartedBy::somebody);
  choose(SoundHardware::speaker(headset));
  const Ears ears(SoundHardware::speaker(headset));
  EXPECT_TRUE(waitUntil([&] { return ears.soundCount() > 0; }));
  EXPECT_TRUE(isHeard(laptop));
  choose({});
}

// Whoever plays it: a film comes from another process.
TEST_F(SoundDevicesTest, TheMicrophoneLeavesOutWhatTheLoudspeakerPlays) {
  const QString air = hardware->plugRoomMicrophone();
  const Player film(Player::Sound::talk);
  MicrophoneOptions options{SoundHardware::roomMicrophone(), false, false, false, false};
  const auto plain = await(ann->client->openMicrophone(options));
  options.echoCancellation = true;
  const auto clean = await(ann->client->openMicrophone(options));
  Hearing all, own;
  const Tap one = plain->sound().listen([&](const AudioFrame& frame) { all.take(frame); });
  const Tap two = clean->sound().listen([&](const AudioFrame& frame) { own.take(frame); });
  EXPECT_TRUE(waitUntil([&] { return all.soundCount() > 2 && own.isSilent(1); })) << own.report();

  // Whoever talks makes pauses, and after a busy moment the echo is learned anew best in these.
  const Player voice(Player::Sound::calls, Player::StartedBy::somebody, air);
  EXPECT_TRUE(waitUntil([&] { return own.isTone(Player::hertz, 1); })) << own.report();
  EXPECT_FALSE(all.isTone(Player::hertz, 1)) << "the film has ended";
}

TEST_F(SoundDevicesTest, SoundReturnsWithItsServer) {
  ben->publishMicrophone();
  ASSERT_TRUE(ann->receive(u"ben"_s, TrackSource::microphone));
  const auto microphone = ann->publishMicrophone(untreated);
  EXPECT_TRUE(annHears(laptop));
  hardware->stop();
  hardware->start();
  EXPECT_TRUE(annHears(laptop));
  EXPECT_TRUE(benHears(SoundHardware::tone(laptop)));
  EXPECT_TRUE(microphone->isCapturing());

  // Without a server for long, the microphone counts as gone.
  hardware->stop();
  EXPECT_TRUE(waitUntil([&] { return !microphone->isCapturing(); }));
  EXPECT_TRUE(waitUntil([&] { return !annSees(SoundHardware::speaker(laptop)); }));
  hardware->start();
  EXPECT_TRUE(annHears(laptop));
}

}  // namespace

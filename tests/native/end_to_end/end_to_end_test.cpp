// Camera backgrounds and recordings through the whole program: two people in a meeting of the
// stand-in service, with real media between them.
#include <cmath>

#include <QDir>

#include "data/repositories/meeting_repository.h"
#include "host/media_plugins.h"
#include "native/recorded_file.h"
#include "providers/account/auth_notifier.h"
#include "providers/devices/camera_background.h"
#include "providers/devices/local_media_control.h"
#include "providers/devices/remote_subscriptions.h"
#include "providers/recording/local_recording_controller.h"
#include "providers/recording/recording_scene_source.h"
#include "providers/room_session/room_notifier.h"
#include "services/media/background_effect_client.h"
#include "testing/media_server.h"
#include "testing/standin.h"
#include "testing/testing.h"

using namespace providers;
using namespace testing_kit;
using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace {

// A client program: the application's state and the host's engines.
struct Person {
  Person() {
    container.set(host::messengerProvider, &channels.application);
    container.set(services::trackDirectoryProvider, tracks);
    tracks->findPublished = [this](const QString& sid) { return service->track(sid); };
    recorder->sceneSource = [this] {
      const auto status = container.read(localRecordingControllerProvider);
      if (status == LocalRecordingStatus::starting && !recordingSince)
        recordingSince = std::chrono::steady_clock::now();
      return scene();
    };
  }
  ~Person() { await(session->disconnect()); }

  void join(const QString& meeting, const QString& name) {
    await(session->connect(meeting, name, std::nullopt));
    ASSERT_TRUE(state().isConnected()) << state().toText().toStdString();
  }
  // As the room screen does for the people it shows.
  void seeOthers() const {
    RemoteSubscriptions::Shown sids;
    ASSERT_TRUE(waitUntil([&] { return state().participants().size() == 2; }));
    for (const auto& one : state().participants()) sids.insert(one.sid, {});
    container.read(remoteSubscriptionsProvider)->updateVideoSubscriptions(sids);
  }
  RoomState state() const { return container.read(roomNotifierProvider); }
  std::optional<services::RecordingSceneInput> scene() const {
    return recordingSceneInput(state(), container.read(roomViewPrefsProvider), {}, false);
  }

  std::shared_ptr<media::TrackDirectory> tracks = std::make_shared<media::TrackDirectory>();
  host::MethodChannels channels;
  std::optional<host::MediaPlugins> engines{std::in_place, channels.host, tracks};
  kit::Container container{
      {kit::overrideWith(services::storageServiceProvider,
                         [](kit::Ref) { return services::StorageService::inMemory(); }),
       kit::overrideWith(services::mediaClientProvider, [](kit::Ref) {
         return media::createMediaClient(media::DeviceSet::synthetic);
       })}};
  kit::Subscription open = container.keep(roomNotifierProvider);
  std::shared_ptr<RoomNotifier> session = container.holder(roomNotifierProvider);
  std::shared_ptr<services::LiveKitService> service =
      container.read(services::liveKitServiceProvider);
  std::shared_ptr<LocalRecordingController> recorder =
      container.holder(localRecordingControllerProvider);
  // When the file begins: it runs already while the first scene is asked for and drawn.
  std::optional<std::chrono::steady_clock::time_point> recordingSince;
};

// A plain wall, which turns white when somebody claps.
media::VideoProcessor wall(int y, int u, int v, std::shared_ptr<std::atomic<bool>> clapped) {
  return [=](const media::VideoFrame& frame) {
    const std::array<int, 3> colour = *clapped ? std::array{235, 128, 128} : std::array{y, u, v};
    return media::VideoFrame::makeI420(frame.size(), [&](auto planes) {
      for (int i = 0; i < 3; ++i)
        std::fill_n(planes[i].data, planes[i].stride * frame.planeSize(i).height(),
                    static_cast<uint8_t>(colour[i]));
    });
  };
}

// How much too late a busy machine wakes somebody up. Times may be off by a few of these.
class Lateness {
 public:
  ~Lateness() { ended_ = true; }
  double worst() const { return worst_; }

 private:
  static double seconds() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch())
        .count();
  }

  std::atomic<bool> ended_ = false;
  std::atomic<double> worst_ = 0;
  std::jthread watch_{[this] {
    for (double before = seconds(); !ended_; before = seconds()) {
      std::this_thread::sleep_for(10ms);
      worst_ = std::max<double>(worst_, seconds() - before - 0.01);
    }
  }};
};

class EndToEnd : public testing::Test {
 protected:
  void SetUp() override {
    if (const auto reason = media_test::whyNoMedia(); !reason.empty()) GTEST_SKIP() << reason;
    service.emplace();
    host.emplace();
    await(
        host->container.holder(authNotifierProvider)->login(u"demo@example.com"_s, u"palvora1"_s));
    const auto meetings =
        await(host->container.read(data::meetingRepositoryProvider)->getMeetings());
    const auto running =
        std::ranges::find(meetings, u"Office hours"_s, &data::MeetingResponse::title);
    ASSERT_NE(running, meetings.end());
    meeting = running->meetingUuid;
    service->post(u"/meetings/"_s + meeting, {{"waitingRoomEnabled", false}});
    host->join(meeting, u"Ada"_s);
    guest.emplace();
    guest->join(meeting, u"Ben"_s);
    for (const Person* one : {&*host, &*guest}) one->seeOthers();
  }

  // Where a person stands in the recording, as a filter.
  QString placeOf(const QString& identity) const {
    for (const auto& one : layoutRecordingScene(services::buildRecordingScene(*host->scene())))
      if (one.tile.identity == identity.toStdString())
        return u"crop=40:40:%1:%2"_s.arg(std::lround(one.x + one.width / 2 - 20))
            .arg(std::lround(one.y + one.height / 2 - 20));
    return {};
  }
  // What comes from the other one.
  static std::shared_ptr<media::Track> receivedBy(const Person& person, media::TrackSource source) {
    for (const auto& one : person.state().participants())
      if (const auto* found = one.publication(source); found && !one.isLocal) return found->track;
    return nullptr;
  }
  static std::shared_ptr<media::Track> cameraSeenBy(const Person& person) {
    return receivedBy(person, media::TrackSource::camera);
  }
  QString identityOf(const Person& person) const {
    return person.state().localParticipant()->identity;
  }

  std::optional<Standin> service;
  std::optional<Person> host, guest;
  QString meeting;
};

TEST_F(EndToEnd, ARecordingShowsAndSoundsLikeTheMeeting) {
  const auto clapped = std::make_shared<std::atomic<bool>>(false);
  const auto never = std::make_shared<std::atomic<bool>>(false);
  // These send what they like. The program would silence what nobody has switched on.
  for (const Person* one : {&*host, &*guest}) {
    one->container.read(localMediaControlProvider)->ended();
  }
  const auto publish = [&](Person& person, media::VideoProcessor picture) {
    const auto client = person.container.read(services::mediaClientProvider);
    await(person.service->publishCameraTrack(
        await(client->openCamera({.size = {640, 360}, .processor = std::move(picture)}))));
  };
  publish(*host, wall(82, 90, 240, never));
  publish(*guest, wall(41, 240, 110, clapped));
  const auto client = guest->container.read(services::mediaClientProvider);
  const auto microphone = await(client->openMicrophone({}));
  await(guest->service->publishMicrophoneTrack(microphone));
  await(microphone->setMuted(true, true));
  ASSERT_TRUE(waitUntil([&] { return cameraSeenBy(*host) != nullptr; }));
  ASSERT_TRUE(
      waitUntil([&] { return receivedBy(*host, media::TrackSource::microphone) != nullptr; }));
  const Lateness lateness;
  const auto now = [] { return std::chrono::steady_clock::now(); };
  using Moment = std::chrono::steady_clock::time_point;
  std::atomic<bool> arrived = false;
  std::atomic<Moment> seen = Moment::max(), heard = Moment::max();
  const auto eyes = cameraSeenBy(*host)->pictures().listen([&](const media::VideoFrame& picture) {
    arrived = true;
    if (picture.plane(0).data[0] > 200) seen = std::min(seen.load(), now());
  });
  const auto ears = receivedBy(*host, media::TrackSource::microphone)
                        ->sound()
                        .listen([&](const media::AudioFrame& sound) {
                          if (std::ranges::any_of(sound, [](int one) { return one > 3000; }))
                            heard = std::min(heard.load(), now());
                        });
  ASSERT_TRUE(waitUntil([&] { return arrived.load(); }));

  await(host->recorder->start(meeting, u"Office hours"_s));
  const auto begin = host->recordingSince.value();
  const auto since = [&](Moment moment) {
    return std::chrono::duration<double>(moment - begin).count();
  };
  waitUntil([] { return false; }, 3s);
  *clapped = true;
  await(microphone->setMuted(false, true));
  ASSERT_TRUE(
      waitUntil([&] { return seen.load() < Moment::max() && heard.load() < Moment::max(); }));
  waitUntil([] { return false; }, 1s);
  const double recorded = since(now());
  await(host->recorder->stop());
  const auto file = host->container.read(endedLocalRecordingProvider);
  ASSERT_TRUE(file && !file->path.isEmpty());
  const QString path = file->path;

  const double tolerance = 0.2 + 3 * lateness.worst();
  EXPECT_NEAR(native::secondsOf(path), recorded, tolerance);
  EXPECT_EQ(native::streamsOf(path), "h264\naac\n");
  const auto [bright, loud] = native::clapTimes(path, placeOf(identityOf(*guest)));
  // On a busy machine the encoder and the mixer are behind, but never before the meeting.
  constexpr double behind = 0.5;
  EXPECT_NEAR(bright, since(seen) + behind / 2, tolerance + behind / 2);
  EXPECT_NEAR(loud, since(heard) + behind / 2, tolerance + behind / 2);
  const auto expectColour = [&](const Person& person, std::array<int, 3> colour) {
    const QByteArray pixel = native::decoded(
        path, u"-ss 2 -frames:v 1 -vf %1,scale=1:1 -f rawvideo -pix_fmt rgb24"_s.arg(
                  placeOf(identityOf(person))));
    ASSERT_EQ(pixel.size(), 3);
    for (int i = 0; i < 3; ++i) EXPECT_NEAR(static_cast<uchar>(pixel[i]), colour[i], 20) << i;
  };
  expectColour(*host, {255, 0, 0});
  expectColour(*guest, {0, 0, 255});
}

TEST_F(EndToEnd, ClosingTheProgramCompletesTheFile) {
  const Lateness lateness;
  await(host->recorder->start(meeting, u"Closed"_s));
  const auto begin = host->recordingSince.value();
  waitUntil([] { return false; }, 1s);
  const std::chrono::duration<double> recorded = std::chrono::steady_clock::now() - begin;
  host->engines.reset();
  const QDir folder(QStandardPaths::writableLocation(QStandardPaths::MoviesLocation) +
                    u"/Palvora"_s);
  const auto files = folder.entryList({u"Closed*.mp4"_s});
  ASSERT_EQ(files.size(), 1);
  EXPECT_NEAR(native::secondsOf(folder.filePath(files[0])), recorded.count(),
              0.2 + 3 * lateness.worst());
}

// The steepest step between neighbours, a few pixels apart, that a picture shows.
int sharpness(const media::VideoFrame& frame) {
  const auto& luma = frame.plane(0);
  int steepest = 0;
  for (int y = frame.size().height() / 4; y < frame.size().height() * 3 / 4; y += 8)
    for (int x = 0; x + 4 < frame.size().width(); ++x) {
      const uint8_t* at = luma.data + y * luma.stride + x;
      steepest = std::max(steepest, std::abs(at[4] - at[0]));
    }
  return steepest;
}

TEST_F(EndToEnd, OthersSeeTheCameraWithItsBackgroundBlurred) {
  await(host->container.read(localMediaControlProvider)->setCameraEnabled(true));
  ASSERT_TRUE(waitUntil([&] { return cameraSeenBy(*guest) != nullptr; }));
  std::atomic<int> seen = -1;
  const auto tap = cameraSeenBy(*guest)->pictures().listen(
      [&](const media::VideoFrame& frame) { seen = sharpness(frame); });

  const auto background = host->container.read(cameraBackgroundProvider);
  EXPECT_TRUE(waitUntil([&] { return seen > 80; })) << seen;
  await(background->setBackgroundEffect({.type = data::BackgroundEffectType::blur}));
  EXPECT_TRUE(waitUntil([&] { return seen >= 0 && seen < 40; })) << seen;
  await(background->setBackgroundEffect({}));
  EXPECT_TRUE(waitUntil([&] { return seen > 80; })) << seen;
  EXPECT_EQ(host->container.read(data::backgroundEffectFailuresProvider).number, 0);
}

}  // namespace

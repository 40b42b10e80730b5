#include "ui/devices/camera_preview.h"

#include "providers/devices/device_providers.h"
#include "providers/devices/local_media_control.h"
#include "providers/devices/screen_sharing.h"
#include "testing/meeting.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace ui {
namespace {

class CameraPreviewTest : public testing_kit::Meeting {
 protected:
  CameraPreviewTest() {
    client->deviceList = {
        {.id = u"front"_s, .kind = media::DeviceKind::videoInput, .label = u"Webcam"_s},
        {.id = u"desk"_s, .kind = media::DeviceKind::videoInput, .label = u"Desk"_s}};
  }
  kit::Subscription show() { return container.holder(cameraPreviewProvider)->show(); }
  CameraPicture now() const { return container.read(cameraPreviewProvider); }
  void choose(const QString& camera) {
    auto preferences = container.read(providers::preMeetingPreferencesProvider);
    preferences.cameraDeviceId = camera;
    container.set(providers::preMeetingPreferencesProvider, preferences);
  }
  int openCameras() const { return client->capturing(media::TrackKind::video); }
};

TEST_F(CameraPreviewTest, SeveralViewsShareOneCameraUntilTheLastIsGone) {
  auto page = show();
  auto dialog = show();
  settle();
  EXPECT_TRUE(now().track);
  EXPECT_EQ(called(u"openCamera"_s), 1);
  page.cancel();
  EXPECT_TRUE(now().track);
  dialog.cancel();
  EXPECT_FALSE(now().track);
  EXPECT_EQ(openCameras(), 0);
}

// Everything that can be under way when somebody leaves, in every order.
TEST_F(CameraPreviewTest, NoCameraStaysOnHoweverItIsLeft) {
  for (int round = 0; round < 100; ++round) {
    auto shown = show();
    if (round % 2) settle();
    std::optional<kit::Completer<>> slow;
    if (round % 3) {
      slow = client->holdNext(u"openCamera"_s);
      choose(round % 4 < 2 ? u"desk"_s : u"front"_s);
      if (round % 5 < 2) choose(u"front"_s);
    }
    if (round % 7 == 0) client->failNext(u"openCamera"_s, u"busy"_s);
    if (round % 11 < 5) pass(round % 11 * 3s);
    shown.cancel();
    if (slow) slow->complete();
    settle();
    pass(30s);
    ASSERT_EQ(openCameras(), 0) << "round " << round << client->calls().join(u'\n').toStdString();
  }
}

TEST_F(CameraPreviewTest, TheLastChoiceIsShown) {
  const auto shown = show();
  settle();
  const auto slow = client->holdNext(u"openCamera"_s);
  choose(u"desk"_s);
  settle();
  choose(u"front"_s);
  slow.complete();
  settle();
  EXPECT_EQ(std::static_pointer_cast<media::LocalTrack>(now().track)->deviceId(), u"front"_s);
  EXPECT_EQ(openCameras(), 1);
}

TEST_F(CameraPreviewTest, ACameraThatFailsIsTriedAgainWhenThingsChange) {
  client->failNext(u"openCamera"_s, u"busy"_s);
  auto shown = show();
  settle();
  EXPECT_TRUE(now().failed);
  EXPECT_EQ(called(u"openCamera"_s), 1);
  choose(u"desk"_s);
  settle();
  EXPECT_FALSE(now().failed);
  EXPECT_TRUE(now().track);
  // Open, but without a picture, in its full size and in a small one.
  client->camerasAreBroken = true;
  pass(4s);
  EXPECT_FALSE(now().failed);
  EXPECT_EQ(openCameras(), 1);
  pass(4s);
  EXPECT_TRUE(now().failed);
  pass(60s);
  EXPECT_EQ(called(u"openCamera"_s), 3) << "and rests";
  client->camerasAreBroken = false;
  shown.cancel();
  shown = show();
  settle();
  EXPECT_TRUE(now().track);
  EXPECT_EQ(client->cameraSize, QSize(1280, 720)) << "it begins anew";
}

TEST_F(CameraPreviewTest, ReleasedItStaysClosedForThoseWhoLooked) {
  const auto page = show();
  settle();
  const auto slow = client->holdNext(u"openCamera"_s);
  choose(u"desk"_s);
  auto released = container.holder(cameraPreviewProvider)->release();
  settle();
  EXPECT_FALSE(released.done());
  slow.complete();
  testing_kit::await(std::move(released));
  choose(u"front"_s);
  settle();
  EXPECT_EQ(openCameras(), 0);
  const auto next = show();
  settle();
  EXPECT_EQ(openCameras(), 1);
}

TEST_F(CameraPreviewTest, TheMeetingGetsTheCameraAndItsPictureIsShown) {
  join();
  const auto shown = show();
  settle();
  const auto own = now().track;
  ASSERT_TRUE(own);
  client->calls().clear();
  testing_kit::await(container.read(providers::localMediaControlProvider)->setCameraEnabled(true));
  settle();
  EXPECT_TRUE(client->calls().first().startsWith(u"stop"_s))
      << client->calls().join(u' ').toStdString();
  EXPECT_TRUE(now().track);
  EXPECT_NE(now().track, own);
  EXPECT_EQ(called(u"openCamera"_s), 1);

  testing_kit::await(container.read(providers::localMediaControlProvider)->setCameraEnabled(false));
  settle();
  EXPECT_EQ(called(u"openCamera"_s), 2);
  EXPECT_TRUE(now().track);
}

TEST_F(CameraPreviewTest, ASharedScreenShowsNobodyWhoseCameraIsOff) {
  join();
  const auto shown = show();
  const auto isSeen = [&](bool shares, bool films) {
    const auto sharing = container.read(providers::screenSharingProvider);
    testing_kit::await(sharing->setScreenShareEnabled(shares));
    const auto camera = container.read(providers::localMediaControlProvider);
    testing_kit::await(camera->setCameraEnabled(films));
    settle();
    EXPECT_NE(now().hidden, now().track != nullptr);
    return now().track != nullptr;
  };
  EXPECT_TRUE(isSeen(false, false));
  EXPECT_FALSE(isSeen(true, false));
  EXPECT_TRUE(isSeen(true, true));
  EXPECT_FALSE(isSeen(true, false));
  EXPECT_TRUE(isSeen(false, false));
}

}  // namespace
}  // namespace ui

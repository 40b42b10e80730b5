// Somebody else in the room sees the shared screen: once on X11, once on Wayland.
#include <QPainter>
#include <QRasterWindow>
#include <QScreen>

#include "media/media_client.h"
#include "testing/media_server.h"
#include "testing/testing.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;
using namespace media;
using testing_kit::await;
using testing_kit::waitUntil;

namespace {

// A window of one plain colour, so that a watcher needs to look at a single point to know the
// screen has arrived.
class RedSheet : public QRasterWindow {
 protected:
  void paintEvent(QPaintEvent*) override {
    QPainter(this).fillRect(QRect(QPoint(), size()), Qt::red);
  }
};

// An empty frame counts as not red. The limits leave room for what video coding does to a colour:
// 255, 0, 0 need not come back exactly.
bool isReddish(const VideoFrame& frame) {
  if (frame.isNull()) return false;
  const QImage image = frame.toImage();
  // For a picture of 1280 x 720 this reads about (320, 180), a quarter of the way in from the top
  // left.
  const QColor colour =
      image.pixelColor(image.rect().center() / 2);  // the pointer is in the middle
  return colour.red() > 200 && colour.green() < 60 && colour.blue() < 60;
}

TEST(SharedScreen, IsSeenByOthers) {
  const auto client = createMediaClient();
  if (const auto reason = media_test::whyNoMedia(); !reason.empty()) GTEST_SKIP() << reason;
  media_test::MediaServer server;
  const auto benClient = createMediaClient(DeviceSet::synthetic);
  const auto ben = await(benClient->connect(server.url(), server.token(u"r"_s, u"ben"_s), {}));
  const auto ann = await(client->connect(server.url(), server.token(u"r"_s, u"ann"_s), {}));

  RedSheet sheet;
  sheet.setGeometry(sheet.screen()->geometry());
  sheet.show();
  QString chosen;
  // The source id comes from the user's answer where the client has a chooser, otherwise from the
  // first screen in its list.
  if (const auto chooser = client->screenChooser()) {
    const auto answer = await(chooser->ask());
    ASSERT_TRUE(answer);
    chosen = answer->id;
  } else {
    const auto screens = await(client->screenSources(ScreenSource::Kind::screen, {}));
    ASSERT_FALSE(screens.empty());
    chosen = screens.front().id;
  }
  const auto track = await(client->openScreen({.sourceId = chosen}));
  await(ann->publish(track, {.source = TrackSource::screenShare, .simulcast = false}));

  // Null until Ann's publication has reached Ben. It looks the publication up anew at each call,
  // so no pointer is kept while the list changes.
  const auto shared = [&]() -> const Publication* {
    const auto& others = ben->remoteParticipants();
    return others.empty() ? nullptr : others.front().publication(TrackSource::screenShare);
  };
  ASSERT_TRUE(waitUntil(shared));
  // The track is null until the subscription has taken effect, so the wait below must come before
  // its pictures are listened to.
  ben->setSubscribed(shared()->sid, true);
  ASSERT_TRUE(waitUntil([&] { return shared()->track != nullptr; }));
  // Never set back to false: one reddish frame is enough, whatever follows it.
  std::atomic<bool> seen = false;
  const auto eyes = shared()->track->pictures().listen([&](const VideoFrame& frame) {
    if (isReddish(frame)) seen = true;
  });
  EXPECT_TRUE(waitUntil([&] { return seen.load(); }));
  await(ann->disconnect());
  await(ben->disconnect());
}

}  // namespace

// What VideoView puts on the screen. Runs with the renderer that the environment chooses.
#include <array>

#include <QElapsedTimer>
#include <QQmlComponent>
#include <QQmlEngine>
#include <QQuickWindow>

#include "media/video_item/video_view.h"
#include "testing/testing.h"

using namespace Qt::StringLiterals;
using namespace media;

namespace {

class StillTrack final : public RemoteTrack {
 public:
  StillTrack() : RemoteTrack(TrackKind::video) {}
  bool isEnabled() const override { return true; }
  void setEnabled(bool) override {}
  kit::Task<std::optional<ReceivedStream>> statistics() override { co_return std::nullopt; }
};

// 64 x 32: left half red, right half blue; the upper quarter of the left half is white.
VideoFrame planarFrame() {
  return VideoFrame::makeI420({64, 32}, [](auto planes) {
    for (int y = 0; y < 32; ++y)
      for (int x = 0; x < 64; ++x) {
        const bool white = x < 32 && y < 8, red = x < 32;
        planes[0].data[y * planes[0].stride + x] = white ? 235 : red ? 81 : 41;
        planes[1].data[y / 2 * planes[1].stride + x / 2] = white ? 128 : red ? 90 : 240;
        planes[2].data[y / 2 * planes[2].stride + x / 2] = white ? 128 : red ? 240 : 110;
      }
  });
}
VideoFrame packedFrame() { return VideoFrame::fromImage(planarFrame().toImage()); }

QString nameOf(QColor colour) {
  const auto high = [](int value) { return value > 180; };
  const QString name = QString::number(high(colour.red())) + QString::number(high(colour.green())) +
                       QString::number(high(colour.blue()));
  return QMap<QString, QString>{
      {u"100"_s, u"red"_s}, {u"001"_s, u"blue"_s}, {u"111"_s, u"white"_s}, {u"000"_s, u"black"_s}}
      .value(name, colour.name());
}

struct Case {
  const char* name;
  bool packed;
  int rotation;
  bool mirrored;
  VideoView::FillMode mode;
  QString topLeft, bottomLeft, right, topEdge;
};

class VideoViewTest : public testing::TestWithParam<Case> {};

TEST_P(VideoViewTest, ShowsThePicture) {
  const Case& wanted = GetParam();
  QQuickWindow window;
  window.setColor(Qt::black);
  window.resize(168, 168);
  VideoView view(window.contentItem());
  view.setPosition({40, 40});
  view.setSize({128, 128});
  view.setRadius(4);
  view.setFillMode(wanted.mode);
  view.setMirrored(wanted.mirrored);
  const auto track = std::make_shared<StillTrack>();
  view.setSource(VideoSource(track));
  EXPECT_FALSE(view.hasPicture());
  window.show();
  track->pictures().send((wanted.packed ? packedFrame() : planarFrame()).with(wanted.rotation, 0));
  ASSERT_TRUE(testing_kit::waitUntil([&] { return view.hasPicture(); }));

  const QImage screen = window.grabWindow();
  ASSERT_FALSE(screen.isNull());
  if (qEnvironmentVariableIsSet("PALVORA_KEEP_PICTURES"))
    screen.save(QLatin1String(wanted.name) + u".png"_s);
  const auto at = [&](int x, int y) { return nameOf(screen.pixelColor(40 + x, 40 + y)); };
  EXPECT_EQ(at(20, 38), wanted.topLeft);
  EXPECT_EQ(at(20, 90), wanted.bottomLeft);
  EXPECT_EQ(at(108, 90), wanted.right);
  EXPECT_EQ(at(40, 6), wanted.topEdge);
}

INSTANTIATE_TEST_SUITE_P(All, VideoViewTest,
                         testing::Values(Case{"fit", false, 0, false, VideoView::Fit, u"white"_s,
                                              u"red"_s, u"blue"_s, u"black"_s},
                                         Case{"packed", true, 0, false, VideoView::Fit, u"white"_s,
                                              u"red"_s, u"blue"_s, u"black"_s},
                                         Case{"mirrored", false, 0, true, VideoView::Fit, u"blue"_s,
                                              u"blue"_s, u"red"_s, u"black"_s},
                                         Case{"upside_down", false, 180, false, VideoView::Fit,
                                              u"blue"_s, u"blue"_s, u"white"_s, u"black"_s},
                                         Case{"turned_crop", false, 90, false, VideoView::Crop,
                                              u"red"_s, u"blue"_s, u"blue"_s, u"red"_s},
                                         Case{"crop", false, 0, false, VideoView::Crop, u"red"_s,
                                              u"red"_s, u"blue"_s, u"white"_s}),
                         [](const auto& info) { return info.param.name; });

// Every redraw costs the whole window, so the cameras share them.
TEST(VideoView, CamerasThatSendAtDifferentMomentsAreRedrawnTogether) {
  QQuickWindow window;
  window.resize(200, 100);
  VideoView left(window.contentItem()), right(window.contentItem());
  right.setX(100);
  const std::array tracks{std::make_shared<StillTrack>(), std::make_shared<StillTrack>()};
  for (auto* const view : {&left, &right}) {
    view->setSize({100, 100});
    view->setSource(VideoSource(tracks[view == &right]));
  }
  int frames = 0;
  QObject::connect(&window, &QQuickWindow::frameSwapped, &window, [&] { ++frames; });
  window.show();
  ASSERT_TRUE(testing_kit::waitUntil([&] { return frames > 0; }));

  frames = 0;
  int sent = 0;
  QElapsedTimer clock;
  clock.start();
  testing_kit::waitUntil([&] {
    if (clock.elapsed() / 8 > sent) tracks[++sent % 2]->pictures().send(planarFrame());
    return frames > 10;
  });
  EXPECT_LE(frames, clock.elapsed() / 30 + 2);

  // Nobody waits for company that does not come. A busy machine still draws what came before.
  int before = 0;
  while (std::exchange(before, frames) != frames) testing_kit::rest();
  tracks[0]->pictures().send(planarFrame());
  EXPECT_TRUE(testing_kit::waitUntil([&] { return frames > before; }));
}

TEST(VideoView, IsThereInQml) {
  QQmlEngine engine;
  QQmlComponent component(&engine);
  component.setData("import Palvora.Media\nVideoView { fillMode: VideoView.Fit; radius: 8 }", {});
  const std::unique_ptr<QObject> view(component.create());
  ASSERT_TRUE(view) << component.errorString().toStdString();
}

}  // namespace

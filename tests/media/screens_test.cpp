// Sharing screens and windows of a real X server, with a window manager.
#include <QGuiApplication>
#include <QPainter>
#include <QProcess>
#include <QRasterWindow>

#include "media/capture/screens.h"
#include "testing/testing.h"

using namespace Qt::StringLiterals;
using namespace media;
using testing_kit::await;
using testing_kit::waitUntil;

namespace {

class Sheet : public QRasterWindow {
 public:
  Sheet(const QString& title, QColor colour, QRect area) : colour_(colour) {
    setTitle(title);
    setGeometry(area);
    show();
  }

 protected:
  void paintEvent(QPaintEvent*) override {
    QPainter(this).fillRect(QRect(QPoint(), size()), colour_);
  }

 private:
  QColor colour_;
};

class ScreensTest : public testing::Test {
 protected:
  void SetUp() override {
    if (QGuiApplication::platformName() != u"xcb") GTEST_SKIP() << "needs an X server";
    manager_.start(u"openbox"_s, QStringList());
    ASSERT_TRUE(manager_.waitForStarted());
  }
  void TearDown() override {
    manager_.kill();
    manager_.waitForFinished();
  }
  static std::optional<ScreenSource> windowCalled(const QString& title) {
    for (const ScreenSource& source : listScreenSources(ScreenSource::Kind::window))
      if (source.title == title) return source;
    return std::nullopt;
  }

 private:
  QProcess manager_;
};

TEST_F(ScreensTest, CapturesACoveredWindowUntilItCloses) {
  auto shared = std::make_unique<Sheet>(u"Größe – notes"_s, Qt::red, QRect(100, 100, 300, 200));
  ASSERT_TRUE(waitUntil([] { return windowCalled(u"Größe – notes"_s).has_value(); }));
  const auto source = windowCalled(u"Größe – notes"_s);
  EXPECT_EQ(source->size, QSize(300, 200));
  ASSERT_TRUE(waitUntil([&] {
    const QImage small = screenThumbnail(source->id, {60, 60});
    return small.size() == QSize(60, 40) && small.pixelColor(30, 20) == QColor(Qt::red);
  }));

  const Sheet cover(u"Cover"_s, Qt::blue, QRect(50, 50, 500, 400));
  ASSERT_TRUE(waitUntil([] { return windowCalled(u"Cover"_s).has_value(); }));

  std::mutex mutex;
  VideoFrame last;
  bool ended = false;
  const auto capture = makeScreenCapture({source->id, 30});
  await(capture->start({[&](const VideoFrame& frame) {
                          const std::lock_guard lock(mutex);
                          last = frame;
                        },
                        [&] { ended = true; }}));
  const auto sizeSeen = [&] {
    const std::lock_guard lock(mutex);
    return last.size();
  };
  EXPECT_TRUE(waitUntil([&] { return sizeSeen() == QSize(300, 200); }));
  EXPECT_TRUE(waitUntil([&] {
    const std::lock_guard lock(mutex);
    return last.toImage().pixelColor(150, 100) == QColor(Qt::red);
  }));
  shared->resize(320, 240);
  EXPECT_TRUE(waitUntil([&] { return sizeSeen() == QSize(320, 240); }));
  EXPECT_FALSE(ended);
  shared.reset();
  EXPECT_TRUE(waitUntil([&] { return ended; }));
  capture->stop();
  // A frame outlives the window, the capture and its connection.
  EXPECT_EQ(last.toImage().size(), QSize(320, 240));
  EXPECT_THROW(await(makeScreenCapture({source->id, 30})->start({})), MediaError);
}

TEST_F(ScreensTest, CapturesTheWholeScreen) {
  const Sheet sheet(u"Sheet"_s, Qt::green, QRect(200, 200, 300, 200));
  const auto sources = listScreenSources(ScreenSource::Kind::screen);
  ASSERT_FALSE(sources.empty());
  EXPECT_EQ(sources.front().kind, ScreenSource::Kind::screen);
  const QSize size = sources.front().size;
  EXPECT_TRUE(waitUntil(
      [&] { return screenThumbnail({}, size).pixelColor(350, 300) == QColor(Qt::green); }));
}

}  // namespace

// Sharing screens and windows of a real X server, with a window manager.
#include <xcb/composite.h>

#include <QGuiApplication>
#include <QPainter>
#include <QProcess>
#include <QRasterWindow>

#include "media/capture/screen_catalogue.h"
#include "media/capture/screens.h"
#include "media/capture/x_display.h"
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
  void paint(QColor colour) {
    colour_ = colour;
    update();
  }
  // One that no window manager knows of. Of a tool tip its owner is known, of the other kind not.
  std::unique_ptr<Sheet> openMenu(QColor colour, QRect place, Qt::WindowType kind) {
    auto menu = std::make_unique<Sheet>(colour);
    menu->setFlag(kind);
    menu->setTransientParent(this);
    menu->setGeometry({mapToGlobal(place.topLeft()), place.size()});
    menu->show();
    return menu;
  }
  explicit Sheet(QColor colour) : colour_(colour) {}

 protected:
  void paintEvent(QPaintEvent*) override {
    QPainter(this).fillRect(QRect(QPoint(), size()), colour_);
  }

 private:
  QColor colour_;
};

// What a capture brings.
class Viewer {
 public:
  explicit Viewer(const QString& sourceId) : capture_(makeScreenCapture({sourceId, 30})) {
    await(capture_->start({[this](const VideoFrame& frame) {
                             const std::lock_guard lock(mutex_);
                             last_ = frame;
                           },
                           [this] { ended = true; }}));
  }
  ~Viewer() { stop(); }
  void stop() { capture_->stop(); }
  VideoFrame last() const {
    const std::lock_guard lock(mutex_);
    return last_;
  }
  bool sees(QColor colour, QSize size) const {
    return last().size() == size && seesAt({size.width() / 2, size.height() / 2}, colour);
  }
  bool seesAt(QPoint place, QColor colour) const {
    const QImage picture = last().toImage();
    return picture.valid(place) && picture.pixelColor(place) == colour;
  }
  bool ended = false;

 private:
  mutable std::mutex mutex_;
  VideoFrame last_;
  std::unique_ptr<VideoCapture> capture_;
};

// What a window says it is, the most fitting first.
void setTypes(const QWindow& window, const std::vector<QByteArray>& names) {
  const XDisplay display;
  const auto atom = [&](const QByteArray& name) {
    const auto asked = xcb_intern_atom(display, 0, name.size(), name.constData());
    return Reply<xcb_intern_atom_reply_t>(xcb_intern_atom_reply(display, asked, nullptr))->atom;
  };
  std::vector<xcb_atom_t> types;
  std::ranges::transform(names, std::back_inserter(types), atom);
  xcb_change_property(display, XCB_PROP_MODE_REPLACE, xcb_window_t(window.winId()),
                      atom("_NET_WM_WINDOW_TYPE"), XCB_ATOM_ATOM, 32, types.size(), types.data());
  display.sizeOf(display.root());  // until the server has answered, others may not see it
}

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
  static void changeScreens(const QString& how) {
    ASSERT_EQ(QProcess::execute(u"xrandr"_s, how.split(u' ')), 0) << how.toStdString();
  }
  QImage thumbnail(ScreenSource::Kind kind, const QString& id, QSize bounds) {
    for (const ScreenSource& source : await(catalogue_->look(kind, bounds)))
      if (source.id == id) return source.thumbnail;
    return {};
  }

 private:
  const std::shared_ptr<ScreenCatalogue> catalogue_ = std::make_shared<ScreenCatalogue>();
  QProcess manager_;
};

TEST_F(ScreensTest, CapturesACoveredWindowUntilItCloses) {
  auto shared = std::make_unique<Sheet>(u"Größe – notes"_s, Qt::red, QRect(100, 100, 300, 200));
  ASSERT_TRUE(waitUntil([] { return windowCalled(u"Größe – notes"_s).has_value(); }));
  const auto source = windowCalled(u"Größe – notes"_s);
  EXPECT_EQ(source->size, QSize(300, 200));

  const Sheet cover(u"Cover"_s, Qt::blue, QRect(50, 50, 500, 400));
  ASSERT_TRUE(waitUntil([] { return windowCalled(u"Cover"_s).has_value(); }));
  EXPECT_TRUE(waitUntil([&] {
    const QImage small = thumbnail(ScreenSource::Kind::window, source->id, {60, 60});
    return small.size() == QSize(60, 40) && small.pixelColor(30, 20) == QColor(Qt::red);
  }));

  Viewer viewer(source->id);
  EXPECT_TRUE(waitUntil([&] { return viewer.sees(Qt::red, {300, 200}); }));
  shared->resize(320, 240);
  EXPECT_TRUE(waitUntil([&] { return viewer.sees(Qt::red, {320, 240}); }));
  EXPECT_FALSE(viewer.ended);
  shared.reset();
  EXPECT_TRUE(waitUntil([&] { return viewer.ended; }));
  viewer.stop();
  // A frame outlives the window, the capture and its connection.
  EXPECT_EQ(viewer.last().toImage().size(), QSize(320, 240));
  EXPECT_THROW(await(makeScreenCapture({source->id, 30})->start({})), MediaError);
}

TEST_F(ScreensTest, AWindowGoesOnWhereItIsOpenedAgain) {
  Sheet shared(u"Notes"_s, Qt::red, QRect(100, 100, 300, 200));
  ASSERT_TRUE(waitUntil([] { return windowCalled(u"Notes"_s).has_value(); }));
  const QString id = windowCalled(u"Notes"_s)->id;
  Viewer viewer(id);
  ASSERT_TRUE(waitUntil([&] { return viewer.sees(Qt::red, {300, 200}); }));

  shared.showMinimized();
  ASSERT_TRUE(waitUntil([&] {
    return thumbnail(ScreenSource::Kind::window, id, {60, 60}).isNull();
  }));
  Viewer latecomer(id);
  EXPECT_TRUE(waitUntil([&] { return latecomer.sees(Qt::black, {300, 200}); }));
  EXPECT_TRUE(viewer.sees(Qt::red, {300, 200})) << "the last picture stays";

  shared.paint(Qt::green);
  shared.showNormal();
  for (const Viewer* one : {&viewer, &latecomer})
    EXPECT_TRUE(waitUntil([&] { return one->sees(Qt::green, {300, 200}); }));

  shared.showMinimized();
  ASSERT_TRUE(waitUntil([&] {
    return thumbnail(ScreenSource::Kind::window, id, {60, 60}).isNull();
  }));
  shared.resize(320, 240);
  shared.showNormal();
  EXPECT_TRUE(waitUntil([&] { return viewer.sees(Qt::green, {320, 240}); }));
  EXPECT_FALSE(viewer.ended);
}

TEST_F(ScreensTest, CapturesTheWholeScreen) {
  const Sheet sheet(u"Sheet"_s, Qt::green, QRect(200, 200, 300, 200));
  const auto sources = listScreenSources(ScreenSource::Kind::screen);
  ASSERT_FALSE(sources.empty());
  EXPECT_EQ(sources.front().kind, ScreenSource::Kind::screen);
  const QSize size = sources.front().size;
  EXPECT_TRUE(waitUntil([&] {
    return thumbnail(ScreenSource::Kind::screen, sources.front().id, size).pixelColor(350, 300) ==
           QColor(Qt::green);
  }));
}

TEST_F(ScreensTest, OffersNoWindowThatIsOnlySeenWithWhatCoversIt) {
  const XDisplay display;
  if (display.has(xcb_composite_id)) GTEST_SKIP() << "needs an X server without it";
  const Sheet sheet(u"Notes"_s, Qt::red, QRect(100, 100, 300, 200));
  const auto id = static_cast<xcb_window_t>(sheet.winId());
  const QByteArray known(reinterpret_cast<const char*>(&id), sizeof id);
  ASSERT_TRUE(waitUntil(
      [&] { return display.property(display.root(), "_NET_CLIENT_LIST").contains(known); }));
  EXPECT_TRUE(listScreenSources(ScreenSource::Kind::window).empty());
}

// Window managers list them among the windows. A panel may name a type of its own first.
TEST_F(ScreensTest, OffersNoPanelAndNoWallpaper) {
  const Sheet notes(u"Notes"_s, Qt::red, QRect(100, 100, 300, 200));
  const Sheet part(u"Part"_s, Qt::blue, QRect(0, 0, 600, 40));
  ASSERT_TRUE(waitUntil([] { return windowCalled(u"Notes"_s) && windowCalled(u"Part"_s); }));
  for (const char* type : {"_NET_WM_WINDOW_TYPE_DOCK", "_NET_WM_WINDOW_TYPE_DESKTOP"}) {
    setTypes(part, {"_OWN_WINDOW_TYPE", type});
    EXPECT_FALSE(windowCalled(u"Part"_s)) << type;
  }
  EXPECT_TRUE(windowCalled(u"Notes"_s));
}

TEST_F(ScreensTest, FollowsAScreenThatChangesItsResolution) {
  const Sheet wall(u"Wall"_s, Qt::green, QRect(0, 0, 900, 700));
  ASSERT_TRUE(waitUntil([] { return windowCalled(u"Wall"_s).has_value(); }));
  // A part of the display that can be shared like a screen, and be changed like one.
  changeScreens(u"--setmonitor Desk 600/0x400/0+200+100 none"_s);
  Viewer viewer(u"screen:Desk"_s);
  EXPECT_TRUE(waitUntil([&] { return viewer.sees(Qt::green, {600, 400}); }));
  changeScreens(u"--delmonitor Desk"_s);
  changeScreens(u"--setmonitor Desk 400/0x300/0+200+100 none"_s);
  EXPECT_TRUE(waitUntil([&] { return viewer.sees(Qt::green, {400, 300}); }));
  EXPECT_FALSE(viewer.ended);
  changeScreens(u"--delmonitor Desk"_s);
  EXPECT_TRUE(waitUntil([&] { return viewer.ended; }));
}

TEST_F(ScreensTest, AWindowIsSeenWithItsOwnMenusAndThePointer) {
  Sheet shared(u"Notes"_s, Qt::red, QRect(100, 100, 300, 200));
  ASSERT_TRUE(waitUntil([] { return windowCalled(u"Notes"_s).has_value(); }));
  const Viewer viewer(windowCalled(u"Notes"_s)->id);
  ASSERT_TRUE(waitUntil([&] { return viewer.sees(Qt::red, {300, 200}); }));

  QPixmap arrow(8, 8);
  arrow.fill(Qt::magenta);
  shared.setCursor(QCursor(arrow, 0, 0));
  QCursor::setPos(shared.mapToGlobal(QPoint(50, 150)));
  EXPECT_TRUE(waitUntil([&] { return viewer.seesAt({54, 154}, Qt::magenta); }));

  shared.requestActivate();
  ASSERT_TRUE(waitUntil([&] { return XDisplay().activeWindow() == shared.winId(); }));
  constexpr Qt::WindowType kinds[] = {Qt::ToolTip, Qt::BypassWindowManagerHint};
  for (const auto kind : kinds) {
    // It goes beyond the window's edge.
    auto menu = shared.openMenu(Qt::blue, {250, 20, 150, 60}, kind);
    EXPECT_TRUE(waitUntil([&] { return viewer.seesAt({280, 50}, Qt::blue); }));
    EXPECT_EQ(viewer.last().size(), QSize(300, 200));
    menu.reset();
    EXPECT_TRUE(waitUntil([&] { return viewer.seesAt({280, 50}, Qt::red); }));
  }
  // While a menu has the keyboard, no window is active.
  auto menu = shared.openMenu(Qt::blue, {250, 20, 150, 60}, Qt::BypassWindowManagerHint);
  menu->requestActivate();
  ASSERT_TRUE(waitUntil([] { return XDisplay().activeWindow() == XCB_WINDOW_NONE; }));
  menu->paint(Qt::cyan);
  EXPECT_TRUE(waitUntil([&] { return viewer.seesAt({280, 50}, Qt::cyan); }));
  menu.reset();

  Sheet cover(u"Cover"_s, Qt::green, QRect(50, 50, 500, 400));
  ASSERT_TRUE(waitUntil([&] { return XDisplay().activeWindow() == cover.winId(); }));
  EXPECT_TRUE(waitUntil([&] {
    return viewer.seesAt({54, 154}, Qt::red);
  })) << "the pointer is over another window";
  for (const auto kind : kinds) {
    const auto menu = cover.openMenu(Qt::blue, {0, 0, 500, 400}, kind);
    ASSERT_TRUE(waitUntil([&] { return menu->isExposed(); }));
    const VideoFrame before = viewer.last();
    ASSERT_TRUE(waitUntil([&] { return viewer.last().plane(0).data != before.plane(0).data; }));
    EXPECT_TRUE(viewer.sees(Qt::red, {300, 200})) << "nobody shares that one";
  }
}

}  // namespace

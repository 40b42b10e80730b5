// The board under a real mouse, wheel and eye.
#include <ctime>
#include <random>

#include <qpa/qwindowsysteminterface.h>
#include <QClipboard>
#include <QGuiApplication>

#include "platform/desktop/letter_keys.h"
#include "providers/whiteboard/person.h"
#include "ui/pages/auth/page_driver.h"
#include "ui/pages/shell/text_input_habits.h"
#include "ui/widgets/modals.h"
#include "whiteboard/packets.h"

namespace {

using namespace whiteboard_test;
using namespace whiteboard;
using testing_kit::rest;
using testing_kit::waitUntil;

// PALVORA_PICTURES names a folder for looking at what the tests see.
void keepPicture(QQuickWindow& window, const QString& name) {
  const auto folder = qEnvironmentVariable("PALVORA_PICTURES");
  if (!folder.isEmpty()) window.grabWindow().save(folder + u'/' + name + u".png"_s);
}

class Surface {
 public:
  explicit Surface(QSize size = {1280, 800}, bool leads = true)
      : ann(u"ann"_s, leads, std::make_shared<SavedBoards>()),
        driver(ann.container, size, u"WhiteboardWindow/BoardWindow"_s) {
    ann.meet(u"bob"_s, false);
    ann.board->onSession({.boardUuid = u"b1"_s, .state = u"open"_s, .allowAllDraw = leads});
    waitUntil([&] { return find("ui::BoardSurface") != nullptr; });
    settle();
  }

  QQuickItem* find(const char* type, QQuickItem* in = nullptr) {
    if (!in) in = driver.window().contentItem();
    if (in->inherits(type)) return in;
    for (auto* child : in->childItems())
      if (auto* found = find(type, child)) return found;
    return nullptr;
  }
  QPoint at(double x, double y) {
    auto* const surface = find("ui::BoardSurface");
    return surface->mapToScene({x * surface->width(), y * surface->height()}).toPoint();
  }
  void drag(std::vector<QPointF> way, Qt::MouseButton button = Qt::LeftButton) {
    QTest::mousePress(&driver.window(), button, {}, at(way[0].x(), way[0].y()));
    for (const auto& point : way) QTest::mouseMove(&driver.window(), at(point.x(), point.y()));
    QTest::mouseRelease(&driver.window(), button, {}, at(way.back().x(), way.back().y()));
  }
  // Until the picture has taken over what was drawn.
  void settle() {
    for (int i = 0; i < 6; ++i) {
      ann.finish();
      driver.window().grabWindow();
    }
  }
  QColor pixel(double x, double y) {
    const QImage image = driver.window().grabWindow();
    return image.pixelColor(at(x, y) * image.devicePixelRatio());
  }

  Person ann;
  PageDriver driver;
};

// However small the window is, also for those who only look on.
TEST(WhiteboardSurface, MoreIsInSight) {
  for (const bool leads : {true, false}) {
    for (const QSize size : {QSize(1280, 400), QSize(455, 300), QSize(280, 560), QSize(1280, 600),
                             QSize(1280, 640), QSize(1280, 700), QSize(1280, 760)}) {
      SCOPED_TRACE(testing::Message()
                   << size.width() << "x" << size.height() << (leads ? " leads" : " looks on"));
      Surface screen(size, leads);
      if (size.height() == 600)
        keepPicture(screen.driver.window(), leads ? u"low"_s : u"low-viewer"_s);
      const auto* const more = screen.driver.find(u"More"_s);
      if (!more) {
        EXPECT_TRUE(screen.driver.find(u"Zoom in"_s)) << "everything has room";
        continue;
      }
      for (auto* around = more->parentItem(); around; around = around->parentItem())
        EXPECT_TRUE(
            around->boundingRect().contains(more->mapRectToItem(around, more->boundingRect())))
            << around->metaObject()->className();
    }
  }
}

TEST(WhiteboardSurface, MoreOpensAgain) {
  Surface screen({1280, 600});
  for (int i = 0; i < 2; ++i) {
    screen.driver.click(u"More"_s);
    screen.driver.click(u"Reset to 100%"_s);
    ASSERT_TRUE(waitUntil([&] { return !screen.driver.find(u"Reset to 100%"_s); }));
  }
}

TEST(WhiteboardSurface, WhatIsTypedAfterAClickStandsOnTheBoard) {
  Surface screen;
  const ui::TextInputHabits habits;
  screen.ann.board->setTool(WbTool::text);
  const QPoint place = screen.at(0.3, 0.3);
  QTest::mousePress(&screen.driver.window(), Qt::LeftButton, {}, place);
  const auto fieldHasKeys = [&] {
    const auto* const item = screen.driver.window().activeFocusItem();
    return item && item->inherits("QQuickTextInput");
  };
  ASSERT_TRUE(waitUntil(fieldHasKeys));
  QTest::mouseRelease(&screen.driver.window(), Qt::LeftButton, {}, place);
  screen.driver.type(u"here"_s);
  screen.driver.press(Qt::Key_Return);
  ASSERT_TRUE(waitUntil([&] { return screen.ann.drawing().size() == 1; }));
}

TEST(WhiteboardSurface, TheMouseDrawsPansAndErases) {
  Surface screen;
  auto& board = *screen.ann.board;
  board.setWidth(0.02);
  screen.drag({{0.2, 0.5}, {0.4, 0.5}, {0.6, 0.5}, {0.8, 0.5}});
  EXPECT_LT(screen.pixel(0.5, 0.5).lightness(), 60) << "at once, before the picture has it";
  screen.settle();
  EXPECT_LT(screen.pixel(0.5, 0.5).lightness(), 60);
  ASSERT_EQ(screen.ann.drawing().size(), 1);

  board.setTool(WbTool::rect);
  screen.drag({{0.1, 0.1}, {0.104, 0.1}});
  EXPECT_EQ(screen.ann.drawing().size(), 1) << "too short for a shape";
  screen.drag({{0.1, 0.1}, {0.2, 0.2}, {0.3, 0.3}});
  EXPECT_EQ(screen.ann.drawing().size(), 2);

  board.setTool(WbTool::hand);
  screen.drag({{0.5, 0.5}, {0.5, 0.6}, {0.5, 0.7}});
  screen.settle();
  EXPECT_NEAR(board.viewport().offset.y(), -0.2, 0.01);
  EXPECT_GT(screen.pixel(0.5, 0.5).lightness(), 240);
  EXPECT_LT(screen.pixel(0.5, 0.7).lightness(), 60);

  board.setTool(WbTool::eraser);
  screen.drag({{0.3, 0.6}, {0.3, 0.8}}, Qt::RightButton);
  EXPECT_EQ(screen.ann.drawing().size(), 2) << "other buttons erase nothing";
  screen.drag({{0.3, 0.6}, {0.3, 0.8}});
  screen.settle();
  EXPECT_GT(screen.pixel(0.5, 0.7).lightness(), 240);
}

TEST(WhiteboardSurface, AnotherMouseButtonLeavesTheStrokeAlone) {
  Surface screen;
  auto* const window = &screen.driver.window();
  QTest::mousePress(window, Qt::LeftButton, {}, screen.at(0.2, 0.5));
  QTest::mouseMove(window, screen.at(0.4, 0.5));
  QTest::mousePress(window, Qt::RightButton, {}, screen.at(0.4, 0.5));
  QTest::mouseRelease(window, Qt::RightButton, {}, screen.at(0.4, 0.5));
  QTest::mouseMove(window, screen.at(0.6, 0.5));
  QTest::mouseRelease(window, Qt::LeftButton, {}, screen.at(0.6, 0.5));
  ASSERT_EQ(screen.ann.drawing().size(), 1);
  const Points points = screen.ann.drawing().first().as<WbStroke>()->points;
  EXPECT_NEAR(points.first().x(), 0.2, 0.01);
  EXPECT_NEAR(points.last().x(), 0.6, 0.01);
}

TEST(WhiteboardSurface, AStrokeIsKeptWhenTheStageTurnsToSomethingElse) {
  Surface screen;
  QTest::mousePress(&screen.driver.window(), Qt::LeftButton, {}, screen.at(0.2, 0.5));
  QTest::mouseMove(&screen.driver.window(), screen.at(0.4, 0.5));
  screen.find("ui::BoardSurface")->parentItem()->setParentItem(nullptr);
  EXPECT_EQ(screen.ann.drawing().size(), 1);
}

TEST(WhiteboardSurface, OnlyAPointerThatMovesIsShownToOthers) {
  Surface screen;
  const auto toldAt = [&](double x) {
    QTest::mouseMove(&screen.driver.window(), screen.at(x, 0.5));
    screen.ann.passTime(1s);
    return std::ranges::count(screen.ann.sent(), u"wb.live"_s, &Person::Packet::topic);
  };
  toldAt(0.3);
  EXPECT_EQ(toldAt(0.4), 1);
  EXPECT_EQ(toldAt(0.4), 0);
  EXPECT_EQ(toldAt(0.5), 1);
}

TEST(WhiteboardSurface, WhoMayNotDrawMovesTheBoard) {
  Surface screen;
  screen.ann.board->setModerator(false);
  screen.ann.board->onSession({.boardUuid = u"b1"_s, .state = u"open"_s, .allowAllDraw = false});
  screen.drag({{0.5, 0.5}, {0.6, 0.5}, {0.7, 0.5}});
  EXPECT_TRUE(screen.ann.drawing().isEmpty());
  EXPECT_NEAR(screen.ann.board->viewport().offset.x(), -0.2, 0.01);
  EXPECT_TRUE(screen.driver.shows(u"Only hosts can draw on this board"_s));
  keepPicture(screen.driver.window(), u"read-only"_s);
}

TEST(WhiteboardTools, ChangeWhatThePenDoes) {
  Surface screen;
  auto& driver = screen.driver;
  const auto tool = [&] { return screen.ann.state().tool; };
  driver.click(u"Stroke width"_s);
  ASSERT_TRUE(driver.shows(u"Thick"_s));
  rest();
  keepPicture(driver.window(), u"widths"_s);
  driver.click(u"Thick"_s);
  rest();
  EXPECT_EQ(tool().width, 0.009);
  driver.click(u"Shapes"_s);
  ASSERT_TRUE(driver.shows(u"Ellipse"_s));
  driver.click(u"Ellipse"_s);
  rest();
  EXPECT_EQ(tool().tool, WbTool::ellipse);
  screen.drag({{0.3, 0.3}, {0.5, 0.5}, {0.7, 0.7}});
  driver.click(u"Highlighter"_s);
  screen.drag({{0.2, 0.5}, {0.5, 0.48}, {0.7, 0.55}, {0.8, 0.5}});
  screen.settle();
  driver.click(u"Color"_s);
  rest();
  keepPicture(driver.window(), u"colors"_s);
  driver.press(Qt::Key_Escape);
  rest();

  driver.click(u"Undo"_s);
  driver.press(Qt::Key_Return);
  EXPECT_EQ(screen.ann.drawing().size(), 1) << "the next key means something else";
  driver.click(u"Clear board"_s);
  ASSERT_TRUE(driver.shows(u"Clear the whiteboard?"_s));
  EXPECT_EQ(screen.ann.drawing().size(), 1) << "not before the answer";
  rest();
  keepPicture(driver.window(), u"clear"_s);
  driver.press(Qt::Key_Escape);
  rest();
  driver.click(u"Close Whiteboard"_s);
  ASSERT_TRUE(driver.shows(u"Close the whiteboard?"_s));
  EXPECT_EQ(screen.ann.state().closing, WbClosing::no) << "not before the answer";
  driver.press(Qt::Key_Escape);
}

// A key that is held repeats itself, and the keyboard stays where it was when the board is hidden.
TEST(WhiteboardTools, KeysUndoOnceAPressAndWhatIsInSight) {
  Surface screen;
  auto* const window = &screen.driver.window();
  for (const double at : {0.2, 0.4, 0.6}) screen.ann.draw({at, 0.5});
  for (const int left : {2, 1}) {
    for (int i = 0; i < 5; ++i) QTest::keyPress(window, Qt::Key_Z, Qt::ControlModifier);
    QTest::keyRelease(window, Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(screen.ann.drawing().size(), left);
  }
  window->contentItem()->setVisible(false);
  QTest::keyClick(window, Qt::Key_Z, Qt::ControlModifier);
  EXPECT_EQ(screen.ann.drawing().size(), 1);
}

TEST(WhiteboardTools, KeysUndoForWhoeverDrawsAfterWriting) {
  Surface screen;
  auto* const window = &screen.driver.window();
  auto* const chat = window->findChild<QQuickItem*>(u"chat"_s);
  ASSERT_TRUE(chat);
  chat->forceActiveFocus();
  screen.drag({{0.3, 0.3}, {0.5, 0.5}});
  ASSERT_EQ(screen.ann.drawing().size(), 1);
  QTest::keyClick(window, Qt::Key_Z, Qt::ControlModifier);
  EXPECT_EQ(screen.ann.drawing().size(), 0);
}

TEST(WhiteboardTools, KeysUndoAsOftenAsTheyArePressedOnARussianKeyboardAlone) {
  const platform::LetterKeys letters;
  Surface screen;
  for (const double at : {0.2, 0.4, 0.6}) screen.ann.draw({at, 0.5});
  for (const int left : {2, 1, 0}) {
    constexpr int ya = 0x42f, place = 52;
    for (const auto type : {QEvent::KeyPress, QEvent::KeyPress, QEvent::KeyRelease})
      QWindowSystemInterface::handleExtendedKeyEvent(&screen.driver.window(), type, ya,
                                                     Qt::ControlModifier, place, 0, 0);
    EXPECT_TRUE(waitUntil([&] { return screen.ann.drawing().size() == left; }));
  }
}

// The nearest item with this text, as the eye finds it: a question's button, not the tool behind
// it.
QQuickItem* near(QQuickItem* item, const QString& text) {
  for (; item; item = item->parentItem())
    for (auto* const label : item->findChildren<QQuickItem*>())
      if (label->isVisible() && label->property("text") == text) return label;
  return nullptr;
}

// Somebody opens another board while the question is on the screen.
TEST(WhiteboardTools, AskAboutOneBoardOnly) {
  for (const auto& [act, question] : {std::pair(u"Clear board"_s, u"Clear the whiteboard?"_s),
                                      std::pair(u"Close Whiteboard"_s, u"Close the whiteboard?"_s)})
    for (const bool isReplaced : {false, true}) {
      SCOPED_TRACE(testing::Message() << act.toStdString() << isReplaced);
      Surface screen;
      screen.ann.draw({0.3, 0.3});
      screen.driver.click(act);
      ASSERT_TRUE(screen.driver.shows(question));
      if (isReplaced) {
        screen.ann.board->onSession({.boardUuid = u"b2"_s, .state = u"open"_s});
        screen.ann.draw({0.5, 0.5});
      }
      auto* const button = near(screen.driver.find(question), act);
      ASSERT_TRUE(button);
      screen.driver.clickOn(*button);
      screen.ann.finish();
      if (const auto told = screen.ann.line->told; told && told->isOpen())
        screen.ann.board->onSession(*told);
      const bool isThere =
          screen.ann.state().closing == WbClosing::no && screen.ann.drawing().size() == 1;
      EXPECT_EQ(isThere, isReplaced);
    }
}

TEST(WhiteboardTools, FitIntoANarrowWindow) {
  Surface screen({420, 800});
  auto& driver = screen.driver;
  keepPicture(driver.window(), u"narrow"_s);
  driver.click(u"Color"_s);
  ASSERT_TRUE(driver.shows(u"Thin"_s));
  rest();
  keepPicture(driver.window(), u"narrow-style"_s);
  driver.click(u"Thin"_s);
  EXPECT_EQ(screen.ann.state().tool.width, 0.002);
  rest();
  driver.click(u"More"_s);
  ASSERT_TRUE(driver.shows(u"Host controls"_s));
  rest();
  keepPicture(driver.window(), u"narrow-more"_s);
  driver.click(u"Zoom in"_s);
  EXPECT_EQ(screen.ann.board->viewport().percent(), 125);
}

// What one draws is what the others see, and what the service gets to keep.
TEST(WhiteboardSurface, OthersAndThePictureShowTheSame) {
  Surface screen;
  auto& board = *screen.ann.board;
  const auto wave = [](double y, double height) {
    std::vector<QPointF> way;
    for (int i = 0; i <= 30; ++i) way.emplace_back(0.1 + i * 0.025, y + height * std::sin(i / 3.0));
    return way;
  };
  screen.drag(wave(0.3, 0.1));
  board.setColor(0xFFF59E0B);
  board.setTool(WbTool::highlighter);
  board.setWidth(0.009);
  screen.drag(wave(0.32, 0.05));
  board.setColor(0xFFE11D48);
  board.addShape(WbShapeKind::arrow, {0.2, 0.8}, {0.5, 0.6});
  board.addText(u"Grüße, 你好"_s, {0.55, 0.6});
  const WbLivePacket live{u"bob_9_9"_s,
                          {.color = 0xFF7C3AED, .points = {{0.6, 0.8}, {0.7, 0.75}, {0.8, 0.85}}}};
  screen.ann.hear(u"bob"_s, {u"wb.live"_s, kit::toJsonBytes(live.toJson())});
  screen.settle();
  rest();
  EXPECT_TRUE(screen.driver.shows(u"BOB"_s));
  keepPicture(screen.driver.window(), u"drawing"_s);

  screen.ann.passTime(20s);
  const auto saved = std::ranges::find_if(screen.ann.service->calls, [](const auto& call) {
    return call.path.endsWith(u"/snapshot"_s);
  });
  ASSERT_NE(saved, screen.ann.service->calls.end());
  const auto& files = std::get<core::FormData>(saved->body).files;
  ASSERT_EQ(files.size(), 2);
  const auto picture = QImage::fromData(files[1].bytes);
  EXPECT_EQ(picture.size(), QSize(1600, 900));
  const auto folder = qEnvironmentVariable("PALVORA_PICTURES");
  if (!folder.isEmpty()) picture.save(folder + u"/export.png"_s);
  EXPECT_EQ(WbBoard::fromJson(kit::parseJson(files[0].bytes).value()).ops(), screen.ann.drawing());
}

// The board is closed, or the meeting ends, and the page with it.
TEST(WhiteboardSurface, ATextForAClosedBoardIsNotLost) {
  for (const bool isMeetingOver : {false, true}) {
    SCOPED_TRACE(isMeetingOver);
    Surface screen;
    screen.ann.board->setTool(WbTool::text);
    testing_kit::clickAt(screen.driver.window(), screen.at(0.5, 0.5));
    ASSERT_TRUE(screen.driver.shows(u"Add text"_s));
    rest();
    screen.driver.type(u"Plan B"_s);
    if (isMeetingOver) ui::Modals::instance().leavePage();
    screen.ann.board->onSession({.boardUuid = u"b1"_s, .state = u"closed"_s});
    screen.driver.press(Qt::Key_Return);
    EXPECT_TRUE(screen.driver.shows(u"The whiteboard was closed"_s));
    screen.driver.click(u"Copy"_s);
    EXPECT_TRUE(waitUntil([] { return QGuiApplication::clipboard()->text() == u"Plan B"_s; }));
    QGuiApplication::clipboard()->clear();
  }
}

TEST(WhiteboardSurface, AZoomedBoardIsThereBeforeItIsSharp) {
  Surface screen;
  screen.ann.board->setWidth(0.02);
  screen.drag({{0.3, 0.3}, {0.35, 0.3}, {0.4, 0.3}});
  screen.settle();
  // Away from the middle with every step; nothing is painted meanwhile.
  for (const double scale : {1.25, 1.25 * 1.25, 1.25 * 1.25 * 1.25}) {
    screen.ann.board->zoomBy(1.25);
    const auto place = [&](double at) { return 0.5 + (at - 0.5) * scale; };
    EXPECT_LT(screen.pixel(place(0.35), place(0.3)).lightness(), 60) << scale;
    EXPECT_GT(screen.pixel(place(0.35), place(0.36)).lightness(), 200) << scale;
  }
}

// The next point costs the same whatever is on the board.
TEST(WhiteboardSurface, FollowsThePenOverFiveThousandStrokes) {
  const auto costOfPoint = [](int strokes) {
    Surface screen;
    std::mt19937 random(5);
    const auto fraction = [&] { return static_cast<double>(random() % 10'000) / 10'000; };
    QList<WbOp> ops;
    for (int i = 0; i < strokes; ++i) {
      WbStroke stroke{.color = 0xFF2563EB};
      QPointF at(fraction(), fraction());
      for (int p = 0; p < 40; ++p)
        stroke.points += onGrid(at += QPointF(fraction() - 0.5, fraction() - 0.5) / 50);
      ops += WbOp{u"bob_%1_0"_s.arg(i + 1), u"bob"_s, 0, stroke};
    }
    for (const auto& op : ops)
      screen.ann.hear(u"bob"_s, {u"wb"_s, WbStrokeChunker::encode(op).first()});
    screen.settle();
    screen.ann.board->beginStroke({0.1, 0.1});
    // The cheapest one, in the processor's time: other programs only make it dearer.
    std::clock_t least = std::numeric_limits<std::clock_t>::max();
    for (int i = 1; i < 60; ++i) {
      const std::clock_t begun = std::clock();
      screen.ann.board->extendStroke({0.1 + i * 0.01, 0.1 + 0.003 * (i % 7)});
      screen.driver.window().grabWindow();
      least = std::min(least, std::clock() - begun);
    }
    keepPicture(screen.driver.window(), u"strokes-%1"_s.arg(strokes));
    return static_cast<double>(least) * 1000 / CLOCKS_PER_SEC;
  };
  const double empty = costOfPoint(0), full = costOfPoint(5000);
  RecordProperty("milliseconds", QString::number(full).toStdString());
  std::cout << "a point on an empty board: " << empty << " ms, on a full one: " << full << " ms\n";
  EXPECT_LT(full, 3 * empty);
}

}  // namespace

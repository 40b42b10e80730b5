#include <random>

#include <QPainter>

#include "testing/testing.h"
#include "whiteboard/painter.h"
#include "whiteboard/picture.h"

using namespace whiteboard;
using namespace Qt::StringLiterals;

namespace {

WbOp scribble(std::mt19937& random, int number, double length = 0.01) {
  const auto fraction = [&] { return static_cast<double>(random() % 10'000) / 10'000; };
  WbStroke stroke{.color = 0xFF000000 | static_cast<std::uint32_t>(random() % 0xFFFFFF)};
  stroke.tool = random() % 4 ? WbStrokeTool::pen : WbStrokeTool::highlighter;
  QPointF at(fraction(), fraction());
  for (int i = 0; i < 40; ++i)
    stroke.points += at += QPointF(fraction() - 0.5, fraction() - 0.5) * length;
  return {u"ann_%1_0"_s.arg(number + 1), u"ann"_s, 0, stroke};
}

TEST(WhiteboardView, ZoomsAboutAPointAndFitsTheContent) {
  const QSizeF size(1000, 500);
  const WbViewport view{2, {0.25, 0.1}};
  const QPointF focus(300, 200);
  for (const auto& [asked, given] : {std::pair{20.0, 8.0}, {0.05, 0.1}, {3.0, 3.0}}) {
    const auto zoomed = view.zoomedAt(focus, size, asked);
    EXPECT_DOUBLE_EQ(zoomed.scale, given);
    const QPointF still = zoomed.toBoard(focus, size) - view.toBoard(focus, size);
    EXPECT_LT(still.manhattanLength(), 1e-9);
  }
  const auto moved = view.pannedBy({10, 20}, size);
  EXPECT_NEAR(moved.toScreen(view.toBoard(focus, size), size).x(), 310, 1e-9);

  EXPECT_DOUBLE_EQ(WbViewport::fitTo(QRectF(0.25, 0.25, 0.5, 0.5)).scale, 1.76);
  EXPECT_NEAR(WbViewport::fitTo(QRectF(0.25, 0.25, 0.5, 0.5)).offset.x(), 0.2159, 1e-4);
  EXPECT_EQ(WbViewport::fitTo(QRectF(0, 0, 0.01, 0.01)).scale, 8);
  EXPECT_EQ(WbViewport::fitTo(QRectF(0, 0, 20, 1)).scale, 0.1);
  EXPECT_TRUE(WbViewport::fitTo(QRectF(0, 0.5, 1, 0)).isDefault());
  EXPECT_TRUE(WbViewport::fitTo(std::nullopt).isDefault());
}

TEST(WhiteboardPicture, ExportsAnEmptyBoardAsPaper) {
  const auto image = QImage::fromData(renderBoardPng({}), "PNG");
  EXPECT_EQ(image.size(), QSize(1600, 900));
  EXPECT_EQ(image.pixel(800, 450), 0xFFFDFDFD);
}

TEST(WhiteboardPicture, HighlightersDarkenWhatLiesBeneath) {
  const auto across = [](const QString& id, std::uint32_t color, WbStrokeTool tool) {
    return WbOp{id, {}, 0, WbStroke{color, 0.1, tool, {{0.2, 0.5}, {0.5, 0.5}, {0.8, 0.5}}}};
  };
  const Scene scene{{320, 180}};
  const auto middle = [&](const QList<WbOp>& ops) {
    Picture picture;
    picture.show(WbBoard(0, ops).marks(), scene);
    return QColor(picture.image().pixel(160, 90));
  };
  const auto yellow = across(u"1"_s, 0x00FFFF00, WbStrokeTool::highlighter);
  const auto again = across(u"2"_s, 0x00FFFF00, WbStrokeTool::highlighter);
  const auto black = across(u"0"_s, 0x80000000, WbStrokeTool::pen);
  EXPECT_EQ(middle({black}), QColor(Qt::black)) << "a pen covers, whatever its colour's alpha";
  EXPECT_EQ(middle({black, yellow}), QColor(Qt::black));
  EXPECT_LT(middle({yellow, again}).blue(), middle({yellow}).blue());
  EXPECT_GT(middle({yellow}).red(), 250);
}

TEST(WhiteboardPicture, ArabicIsReadFromTheRight) {
  const auto painted = [](const QString& text) {
    QImage image(400, 200, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::white);
    QPainter painter(&image);
    paintOp(painter, image.size(), {u"1"_s, {}, 0, WbText{0xFF000000, 0.1, {0.1, 0.1}, text}});
    return image;
  };
  EXPECT_EQ(painted(u"اHH"_s), painted(u"HHا"_s));
  EXPECT_NE(painted(u"HHا"_s), painted(u"HH"_s));
}

TEST(WhiteboardPicture, AStrokeReachesItsSharpCorners) {
  const WbStroke peak{0xFF000000, 0.02, WbStrokeTool::pen, {{0.2, 0.8}, {0.5, 0.2}, {0.8, 0.8}}};
  Picture picture;
  picture.show(WbBoard(0, {{u"1"_s, {}, 0, peak}}).marks(), {{320, 180}});
  EXPECT_EQ(QColor(picture.image().pixel(160, 36)), QColor(Qt::black));
}

// Whatever was painted in pieces looks as if it had been painted at once, but for a few pixels on
// the edges of lines. The boards are always the same ones, so that what fails can be seen again.
class WhiteboardHistory : public testing::TestWithParam<unsigned> {};
INSTANTIATE_TEST_SUITE_P(Boards, WhiteboardHistory, testing::Range(1u, 7u));

TEST_P(WhiteboardHistory, IsPaintedPieceByPiece) {
  std::mt19937 random(GetParam());
  WbBoard board;
  Picture picture;
  Scene scene{{480, 270}, 1.5};
  for (int i = 0; i < 60; ++i) {
    const int what = static_cast<int>(random() % 10);
    if (what == 0 && !board.marks().isEmpty())
      board.apply(
          {u"e"_s, {}, 0, WbErase{{board.marks()[random() % board.marks().size()]->op.id}}});
    else if (what == 1)
      scene.view = scene.view.pannedBy({20.0 * (random() % 7) - 60, 10}, scene.size);
    else if (what == 2)
      scene.view = scene.view.zoomedAt({100, 100}, scene.size, 0.5 + random() % 4);
    else
      board.apply(scribble(random, static_cast<int>(random() % 1000), 0.1));
    picture.show(board.marks(), scene);
    if (i % 6) continue;
    Picture fresh;
    fresh.show(board.marks(), scene);
    const QImage &a = picture.image(), &b = fresh.image();
    int different = 0;
    for (int y = 0; y < a.height(); ++y)
      for (int x = 0; x < a.width(); ++x) {
        const QColor one(a.pixel(x, y)), other(b.pixel(x, y));
        different += std::abs(one.red() - other.red()) + std::abs(one.blue() - other.blue()) > 60;
      }
    ASSERT_LE(different, 150) << "after step " << i;
  }
}

}  // namespace

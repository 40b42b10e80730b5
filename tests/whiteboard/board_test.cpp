#include <ctime>
#include <random>

#include "testing/testing.h"
#include "whiteboard/board.h"
#include "whiteboard/company.h"

using namespace whiteboard;
using namespace Qt::StringLiterals;
using namespace std::chrono_literals;
using kit::Json;

namespace {

WbOp op(const QString& id, decltype(WbOp::what) what = WbStroke{.points = {{0.1, 0.1}, {0.5, 0.5}}},
        std::int64_t epoch = 0, const QString& by = u"ann"_s) {
  return {id, by, epoch, std::move(what)};
}

QStringList idsOn(const WbBoard& board) {
  QStringList ids;
  for (const auto& mark : board.marks()) ids += mark->op.id;
  return ids;
}

std::optional<WbOp> read(const char* text) {
  return WbOp::fromJson(kit::parseJson(QByteArray(text).replace('\'', '"')).value());
}

TEST(WhiteboardOps, AreReadWithWhatIsMissingAndWithoutWhatIsWrong) {
  const auto stroke = read("{'t':'s','id':'a','p':[0,1,null,2,5],'c':4278190335.7}");
  EXPECT_EQ(stroke->as<WbStroke>()->points, (Points{{0, 1}, {0, 2}}));
  EXPECT_EQ(stroke->as<WbStroke>()->color, 0xFF0000FF);
  EXPECT_EQ(stroke->as<WbStroke>()->width, 0.004);
  EXPECT_TRUE(read("{'t':'s','id':'a','p':'no list'}")->as<WbStroke>()->points.isEmpty());
  EXPECT_EQ(read("{'t':'h','id':'a','k':'star','a':[1]}")->as<WbShape>()->a, QPointF());
  EXPECT_EQ(read("{'t':'e','id':'a','ids':['b',5,'c']}")->as<WbErase>()->ids,
            (QStringList{"b", "c"}));
  for (const char* wrong :
       {"{}", "[]", "{'t':'s'}", "{'t':'s','id':''}", "{'t':'s','id':5}", "{'t':'z','id':'a'}",
        "{'t':'s','id':'a','p':['x',1]}", "{'t':'s','id':'a','w':'wide'}",
        "{'t':'s','id':'a','w':1e300}", "{'t':'s','id':'a','p':[1e300,0]}",
        "{'t':'x','id':'a','s':5}", "{'t':'s','id':'a','ep':'x'}"})
    EXPECT_FALSE(read(wrong)) << wrong;
}

TEST(WhiteboardOps, AreWrittenInTheAgreedOrderAndToATenThousandth) {
  const auto written = [](const WbOp& one) { return kit::toJsonBytes(one.toJson()).toStdString(); };
  const WbStroke stroke{.color = 1, .width = 0.0045678, .points = {{0.123456, -0.00005}}};
  EXPECT_EQ(
      written(op(u"a"_s, stroke, 2)),
      R"({"t":"s","id":"a","by":"ann","ep":2,"c":1,"w":0.0045678,"tl":"pen","p":[0.1235,-0.0001]})");
  EXPECT_EQ(written(op(u"a"_s, WbErase{{u"b"_s}})),
            R"({"t":"e","id":"a","by":"ann","ep":0,"ids":["b"]})");
  for (const auto& one :
       {op(u"a"_s, WbShape{.kind = WbShapeKind::arrow, .a = {1, 0}, .b = {0, 1}}),
        op(u"b"_s, WbText{.at = {0.5, 0.25}, .text = u"Grüße"_s}), op(u"c"_s, WbClear(), 3)})
    EXPECT_EQ(WbOp::fromJson(one.toJson()), one);
}

TEST(WhiteboardBoard, LateDoubledAndErasedMarksStayAway) {
  WbBoard board;
  EXPECT_TRUE(board.apply(op(u"a"_s)));
  EXPECT_FALSE(board.apply(op(u"a"_s)));
  EXPECT_TRUE(board.apply(op(u"e"_s, WbErase{{u"a"_s, u"late"_s}})));
  EXPECT_FALSE(board.apply(op(u"a"_s)));
  EXPECT_FALSE(board.apply(op(u"late"_s)));
  EXPECT_TRUE(board.marks().isEmpty());

  // Nobody takes away what others drew, not even before it comes.
  board.apply(op(u"e"_s, WbErase{{u"b"_s}}, 0, u"eve"_s), Erases::own);
  EXPECT_TRUE(board.apply(op(u"b"_s)));
  EXPECT_FALSE(board.apply(op(u"e"_s, WbErase{{u"b"_s}}, 0, u"eve"_s), Erases::own));

  EXPECT_TRUE(board.apply(op(u"c"_s, WbClear(), 3)));
  EXPECT_FALSE(board.apply(op(u"old"_s, WbStroke{}, 2)));
  EXPECT_TRUE(board.apply(op(u"new"_s, WbStroke{}, 3)));
  EXPECT_FALSE(board.apply(op(u"c"_s, WbClear(), 3))) << "a doubled clear takes nothing new away";
  EXPECT_TRUE(board.apply(op(u"ahead"_s, WbStroke{}, 4)));
  EXPECT_EQ(board.epoch(), 3);
  EXPECT_TRUE(board.apply(op(u"c"_s, WbClear(), 4)));
  EXPECT_EQ(idsOn(board), QStringList{u"ahead"_s});
}

TEST(WhiteboardBoard, FindsMarksByAuthorAndByPlace) {
  WbBoard board(0, {op(u"1"_s), op(u"2"_s, WbText{.size = 0.03, .at = {0.5, 0.5}, .text = u"ab"_s}),
                    op(u"3"_s, WbShape{.a = {0.9, 0.9}, .b = {0.8, 0.8}}, 0, u"bob"_s)});
  EXPECT_FALSE(board.lastBy(u"eve"_s));
  const WbBoard brought(0, {op(u"ann_1_0"_s), op(u"bob_2_0"_s), op(u"ann_2_3_0"_s)});
  EXPECT_EQ(brought.lastBy(u"ann"_s)->op.id, u"ann_1_0"_s) << "the others were Bob's and Ann 2's";
  const std::vector<std::tuple<QPointF, double, QStringList>> cases{
      {{0.54, 0.52}, 0, {u"2"_s}},   {{0.5, 0.54}, 0, {}},    {{0.55, 0.5}, 0, {}},
      {{0.85, 0.81}, 0, {u"3"_s}},   {{0.9, 0.85}, 0, {}},    {{0.91, 0.85}, 0.02, {u"3"_s}},
      {{0.1, 0.12}, 0.02, {u"1"_s}}, {{0.1, 0.13}, 0.02, {}}, {{0.3, 0.3}, 0.01, {u"1"_s}}};
  for (const auto& [at, radius, ids] : cases)
    EXPECT_EQ(board.hitTest(at, radius), ids) << at.x() << " " << at.y();
}

TEST(WhiteboardBoard, IsTheSameWhateverOrderItsOperationsComeIn) {
  const auto seed = std::random_device()();
  SCOPED_TRACE("seed " + std::to_string(seed));
  std::mt19937 random(seed);
  const auto pick = [&](int below) { return static_cast<int>(random() % below); };
  QList<WbOp> all;
  std::int64_t epoch = 0;
  for (int i = 0; i < 400; ++i) {
    const QString by = QString(QChar(u'a' + pick(5)));
    const QString id = u"%1_%2_%3"_s.arg(by).arg(1'000'000 + i / 3).arg(i);
    const int kind = pick(100);
    if (kind == 0)
      all += op(id, WbClear(), ++epoch, by);
    else if (kind < 30 && !all.isEmpty())
      all += op(id, WbErase{{all[pick(all.size())].id}}, epoch, by);
    else
      all += op(id, WbStroke{.points = {{0, 0}}}, epoch, by);
  }
  const WbBoard expected(0, all);
  for (int round = 0; round < 20; ++round) {
    auto received = all;
    for (int i = 0; i < 100; ++i) received += all[pick(all.size())];
    std::ranges::shuffle(received, random);
    WbBoard board;
    for (const auto& one : received) board.apply(one);
    ASSERT_EQ(idsOn(board), idsOn(expected));
    ASSERT_EQ(board.epoch(), expected.epoch());
  }
}

TEST(WhiteboardBoard, ItsDocumentBringsOthersUpToDate) {
  WbBoard here(0, {op(u"a_1_0"_s), op(u"a_2_0"_s)});
  WbBoard away = here;
  here.apply(op(u"e"_s, WbErase{{u"a_1_0"_s}}));
  here.apply(op(u"a_3_0"_s));
  away.apply(op(u"b_2_5"_s));
  auto document = here.toJson();
  document["ops"].push_back("nonsense");
  EXPECT_TRUE(away.merge(WbBoard::fromJson(document)));
  EXPECT_EQ(idsOn(away), (QStringList{u"a_2_0"_s, u"b_2_5"_s, u"a_3_0"_s}));
  EXPECT_FALSE(away.merge(WbBoard::fromJson(document)));
  EXPECT_TRUE(WbBoard::fromJson(Json(5)).marks().isEmpty());
}

TEST(WhiteboardBoard, IsReadAgainHoweverOftenItWasCleared) {
  for (const std::int64_t epoch : {0, 1000, 1001, 5'000'000}) {
    const WbBoard board(epoch, {op(u"a_1_0"_s, WbStroke{.points = {{0, 0}}}, epoch)});
    EXPECT_EQ(WbBoard::fromJson(board.toJson()).ops(), board.ops()) << epoch;
  }
}

// A newer version knows marks that this one does not, or longer ones.
TEST(WhiteboardBoard, CarriesAlongWhatItCannotRead) {
  const auto star = [](const char* id) { return Json{{"t", "star"}, {"id", id}, {"by", "eve"}}; };
  Json document{{"v", 2}, {"epoch", 2}, {"ops", Json::array({star("a_1_0"), star("a_2_0")})}};
  document["ops"].push_back({{"t", "s"}, {"id", "a_3_0"}, {"ep", 2}, {"w", 7}});
  document["ops"].push_back({{"t", "unnamed"}});
  WbBoard board(2, {op(u"b_2_5"_s, WbStroke{.points = {{0, 0}}}, 2)});
  EXPECT_TRUE(board.merge(WbBoard::fromJson(document)));
  const auto written = board.toJson()["ops"];
  ASSERT_EQ(written.size(), 5u);
  for (const auto& one : document["ops"]) EXPECT_EQ(std::ranges::count(written, one), 1) << one;
  EXPECT_EQ(board.hitTest({0, 0}, 1), QStringList(u"b_2_5"_s)) << "nobody sees the others";
  EXPECT_FALSE(board.lastBy(u"eve"_s));

  board.apply(op(u"e"_s, WbErase{{u"a_1_0"_s}}, 2));
  EXPECT_EQ(board.marks().size(), 4);
  board.apply(op(u"c"_s, WbClear(), 3));
  EXPECT_TRUE(board.marks().isEmpty());
}

TEST(WhiteboardBoard, AFullOneIsReadAboutAsFastAsItsText) {
  WbStroke stroke;
  for (int i = 0; i < 60; ++i) stroke.points.emplace_back(i / 100.0, i / 70.0);
  WbBoard full;
  for (int i = 0; i < 5000; ++i) full.apply(op(u"ann_%1_0"_s.arg(i + 1), stroke));
  const auto document = kit::toJsonBytes(full.toJson());
  std::clock_t parsing = std::numeric_limits<std::clock_t>::max(), reading = parsing;
  for (int round = 0; round < 3; ++round) {
    const std::clock_t begun = std::clock();
    const auto json = kit::parseJson(document).value();
    const std::clock_t parsed = std::clock();
    WbBoard board;
    EXPECT_TRUE(board.merge(WbBoard::fromJson(json)));
    EXPECT_EQ(board.marks().size(), 5000);
    parsing = std::min(parsing, parsed - begun);
    reading = std::min(reading, std::clock() - parsed);
  }
  std::cout << "parsed in " << parsing * 1000 / CLOCKS_PER_SEC << " ms, read in "
            << reading * 1000 / CLOCKS_PER_SEC << " ms\n";
  EXPECT_LT(reading, 3 * parsing);
}

// --- Packets ---

Json packet(const QByteArray& bytes) { return wbDecode(bytes).value(); }

TEST(WhiteboardPackets, CutStrokesAndJoinThemInAnyOrder) {
  const auto strokeOf = [](int points) {
    WbStroke stroke;
    for (int i = 0; i < points; ++i) stroke.points.emplace_back(i / 1000.0, 0.5);
    return op(u"long"_s, stroke);
  };
  EXPECT_EQ(WbStrokeChunker::encode(strokeOf(200)).size(), 1);
  const auto whole = strokeOf(401);
  const auto packets = WbStrokeChunker::encode(whole);
  ASSERT_EQ(packets.size(), 3);

  WbChunkAssembler assembler;
  EXPECT_FALSE(assembler.feed(packet(packets[2]), u"ann"_s, 0s));
  EXPECT_FALSE(assembler.feed(packet(packets[0]), u"ann"_s, 0s));
  EXPECT_FALSE(assembler.feed(packet(packets[0]), u"ann"_s, 0s));
  // Another sender's stroke of the same id is another stroke.
  EXPECT_FALSE(assembler.feed(packet(packets[1]), u"eve"_s, 0s));
  EXPECT_EQ(assembler.feed(packet(packets[1]), u"ann"_s, 0s), whole);

  // Half a stroke is never taken for a whole one.
  EXPECT_FALSE(assembler.feed(packet(packets[0]), u"ann"_s, 0s));
  EXPECT_FALSE(assembler.feed(packet(packets[1]), u"ann"_s, 16s));
  EXPECT_FALSE(assembler.feed(packet(packets[2]), u"ann"_s, 16s));
  assembler.forget(u"ann"_s);
  EXPECT_FALSE(assembler.feed(packet(packets[0]), u"ann"_s, 16s));
}

// Somebody shades a corner for minutes and never lifts his pen: not every program cuts that.
TEST(WhiteboardPackets, BringALineThatTookMinutes) {
  WbStroke stroke;
  for (int i = 0; i < 40'000; ++i) stroke.points.emplace_back(i % 97 / 100.0, i % 89 / 100.0);
  const auto whole = op(u"long"_s, stroke);
  WbChunkAssembler assembler;
  std::optional<WbOp> arrived;
  for (const auto& bytes : WbStrokeChunker::encode(whole))
    arrived = assembler.feed(packet(bytes), u"ann"_s, 0s);
  EXPECT_EQ(arrived, whole);
  EXPECT_EQ(WbOp::fromJson(whole.toJson()), whole) << "on the service's copy";
}

// A full board that is emptied of the participants' drawings.
TEST(WhiteboardPackets, OfAnEraseAreSmallEnoughForTheMediaRoom) {
  WbErase all;
  WbBoard board;
  for (int i = 0; i < 2001; ++i) {
    all.ids += u"somebody-with-a-long-identity_1767225600%1_%2"_s.arg(i, 6, 10, QChar(u'0')).arg(i);
    board.apply(op(all.ids.last(), WbText{.text = u"x"_s}));
  }
  for (const auto& bytes : packetsOf(op(u"all"_s, all))) {
    EXPECT_LE(bytes.size(), 15'000);
    EXPECT_TRUE(board.apply(WbOp::fromJson(packet(bytes)).value()));
  }
  EXPECT_TRUE(board.marks().isEmpty());

  // A name that is longer than any packet comes to nobody's board.
  const QString forged(20'000, u'x');
  const WbBoard copy = WbBoard::fromJson({{"ops", Json::array({Json{{"t", "s"}, {"id", forged}}})},
                                          {"erased", Json::array({forged})}});
  EXPECT_TRUE(copy.marks().isEmpty());
  EXPECT_TRUE(copy.erased().isEmpty());
  EXPECT_EQ(packetsOf(op(u"all"_s, WbErase{{forged, u"a"_s}})).size(), 2);
}

TEST(WhiteboardPackets, AreJsonObjectsInUtf8) {
  for (const auto& wrong :
       {QByteArray("[1]"), QByteArray("{"), QByteArray("{\"a\":\"\xC3\"}"), QByteArray()})
    EXPECT_FALSE(wbDecode(wrong));
  const WbLivePacket live{u"a"_s, {.color = 1, .points = {{0, 1}}}, 7, true};
  EXPECT_EQ(kit::toJsonBytes(live.toJson()).toStdString(),
            R"({"t":"lv","id":"a","c":1,"w":0.004,"tl":"pen","i":7,"p":[0.0,1.0],"d":true})");
  EXPECT_EQ(kit::toJsonBytes(WbCursorPacket{QPointF(0.25, 0.5), true}.toJson()).toStdString(),
            R"({"t":"cu","p":[0.25,0.5],"d":true})");
}

TEST(WhiteboardCompany, ShowsWhatOthersDoUntilTheyStop) {
  WbCompany company;
  const WbCompany::Sender ann{u"ann"_s, u"Ann"_s}, eve{u"eve"_s, u"Eve"_s};
  const auto drawn = [](int from, int count) {
    WbLivePacket live{.id = u"s"_s, .from = from};
    for (int i = 0; i < count; ++i) live.stroke.points.emplace_back(from + i, 0);
    return live.toJson();
  };
  const auto points = [&] { return company.previews()[u"s"_s].as<WbStroke>()->points.size(); };
  EXPECT_TRUE(company.take(drawn(0, 2), ann, 0s));
  EXPECT_TRUE(company.take(drawn(2, 3), ann, 0s));
  EXPECT_FALSE(company.take(drawn(2, 3), ann, 0s)) << "doubled";
  EXPECT_FALSE(company.take(drawn(5, 3), eve, 0s)) << "not hers";
  EXPECT_EQ(points(), 5);
  EXPECT_EQ(company.cursors()[u"ann"_s].at, QPointF(4, 0));

  EXPECT_TRUE(company.take(WbCursorPacket{QPointF(1, 1)}.toJson(), eve, 3s));
  EXPECT_TRUE(company.reap(6s));
  EXPECT_TRUE(company.previews().isEmpty());
  EXPECT_EQ(company.cursors().keys(), QStringList{u"eve"_s});
  EXPECT_TRUE(company.take({{"t", "cu"}, {"p", {1}}}, eve, 6s));
  EXPECT_TRUE(company.cursors().isEmpty());
}

}  // namespace

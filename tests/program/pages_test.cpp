#include "program/program.h"
#include "router/route_table.h"
#include "testing/address.h"

using namespace Qt::StringLiterals;

namespace program_test {
namespace {

using router::Route;

// A meeting that is there at every start of the service.
const QString meeting = u"7311400025"_s;

QString locationOf(const Route& route) {
  return QString(route.pattern).replace(u":id"_s, meeting).replace(u":token"_s, meeting);
}

QString fileOf(const Route& route) { return u"/%1/%2.qml"_s.arg(route.area, route.page); }

// The page on show that is made from this route's file.
QQuickItem* pageIn(QQuickItem* item, const Route& route) {
  if (!item->isVisible()) return nullptr;
  auto* const page = item->property("page").value<QQuickItem*>();
  if (page && item->property("source").toUrl().path().endsWith(fileOf(route))) return page;
  for (auto* const child : item->childItems())
    if (auto* const found = pageIn(child, route)) return found;
  return nullptr;
}

bool hasPicture(const Program& program) {
  const QImage picture = program.window().grabWindow();
  for (int y = 0; y < picture.height(); y += 2)
    for (int x = 0; x < picture.width(); x += 2)
      if (picture.pixel(x, y) != picture.pixel(0, 0)) return true;
  return false;
}

void expectWell(const Program& program) {
  EXPECT_TRUE(testing_kit::waitUntil([&] { return hasPicture(program); }));
  // What the page asks the service for comes, too, and is drawn.
  testing_kit::rest();
  EXPECT_EQ(Program::complaints(), QStringList());
}

using Routes = QList<const Route*>;

// Opens these pages and gives back those that the program does not open to this person.
Routes open(const Program& program, const Routes& routes) {
  Routes closed;
  for (const auto* const route : routes) {
    SCOPED_TRACE(route->pattern.toStdString());
    const auto shown = [&] { return pageIn(program.window().contentItem(), *route); };
    program.go(locationOf(*route));
    if (program.location() != locationOf(*route) && !shown()) {
      closed += route;
      continue;
    }
    EXPECT_TRUE(testing_kit::waitUntil(shown)) << "the page does not appear";
    expectWell(program);
  }
  return closed;
}

TEST(Program, OpensEveryPage) {
  const Program program;
  Routes all;
  for (const Route& route : router::allRoutes())
    if (!route.asksBeforeExit) all += &route;  // A meeting: see below.
  const Routes forMembers = open(program, all);
  EXPECT_LT(forMembers.size(), all.size());
  program.signIn(u"admin@example.com"_s);
  Routes inside;
  for (const auto* const route : all)
    if (!QStringList{u"/landing"_s, u"/login"_s, u"/register"_s}.contains(route->pattern))
      inside += route;
  // Some are there and open to nobody.
  for (const auto* const route : open(program, inside)) {
    SCOPED_TRACE(route->pattern.toStdString());
    EXPECT_TRUE(route->pattern.startsWith(u"/admin") ||
                route->pattern.startsWith(u"/plan-subscription"));
    const auto page = program.make(fileOf(*route), router::match(locationOf(*route))->inputs);
    ASSERT_TRUE(page);
    expectWell(program);
  }
}

TEST(Program, LeadsIntoAMeetingAndHomeAgain) {
  if (!media_test::ensureAddress()) GTEST_SKIP() << "only a loopback interface here";
  const Program program;
  program.go(u"/home"_s);
  if (!program.arrivesAt(u"/home"_s, std::chrono::seconds(0)))
    program.signIn(u"admin@example.com"_s);
  program.click(u"Start Meeting"_s);
  // The keys reach the page a little after it has appeared.
  ASSERT_TRUE(testing_kit::waitUntil([&] {
    const auto* const focus = program.window().activeFocusItem();
    return focus && QByteArrayView(focus->metaObject()->className()).startsWith("WidePreview");
  }));
  program.press(Qt::Key_Return);
  ASSERT_TRUE(program.shows(u"Tomas Okoro (You)"_s));
  program.click(u"Leave"_s);
  program.click(u"Leave meeting"_s);
  ASSERT_TRUE(program.arrivesAt(u"/home"_s));
  expectWell(program);
  EXPECT_TRUE(program.shows(u"Quarterly planning"_s));
  EXPECT_FALSE(program.find(u"Failed to fetch meetings"_s));
}

}  // namespace
}  // namespace program_test

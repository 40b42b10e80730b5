#include <QQmlComponent>
#include <QQmlEngine>

#include "router/route_table.h"
#include "testing/testing.h"
#include "ui/navigation/open_page.h"

namespace {

TEST(Routes, EachHasItsPage) {
  QQmlEngine engine;
  for (const auto& route : router::allRoutes()) {
    const QQmlComponent page(&engine, ui::pageSource(route));
    EXPECT_TRUE(page.isReady()) << route.pattern.toStdString() << ": "
                                << page.errorString().toStdString();
  }
}

}  // namespace

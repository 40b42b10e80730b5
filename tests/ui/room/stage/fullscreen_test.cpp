#include <QQmlComponent>
#include <QQuickView>

#include "testing/testing.h"

namespace {

TEST(FullscreenPage, TakesTheWholeScreenAndGivesItBack) {
  QQuickView view;
  auto* const page = new QQmlComponent(view.engine(), &view);
  page->setData(R"(
    import QtQuick
    import Palvora.Pages.RoomStage
    Loader {
      active: false
      sourceComponent: FullscreenPage {}
    })",
                QUrl());
  auto* const item = page->create();
  ASSERT_TRUE(item) << page->errorString().toStdString();
  view.setContent(QUrl(), page, item);
  view.show();
  item->setProperty("active", true);
  EXPECT_TRUE(testing_kit::waitUntil([&] { return view.visibility() == QWindow::FullScreen; }));
  item->setProperty("active", false);
  EXPECT_TRUE(testing_kit::waitUntil([&] { return view.visibility() == QWindow::Windowed; }));
}

}  // namespace

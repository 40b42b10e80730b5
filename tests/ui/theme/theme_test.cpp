#include <QQmlApplicationEngine>
#include <QQuickItem>
#include <QQuickWindow>
#include <QSignalSpy>
#include <QTest>

#include "testing/testing.h"
#include "ui/theme/app_colors.h"
#include "ui/theme/theme.h"
#include "ui/theme/theme_colors.h"

TEST(Theme, GivesANameItsColour) {
  EXPECT_EQ(ui::AppColors::stableHash(u"abc"), 0x1A47E90Bu);
  EXPECT_EQ(ui::AppColors::cameraOffColor("abc").rgba(), 0xFF283A35);
  EXPECT_EQ(ui::AppColors::stableHash(u""), 0x811C9DC5u);
  EXPECT_NE(ui::AppColors::cameraOffColor("Abc"), ui::AppColors::cameraOffColor("abc"));
}

qreal contrast(QColor one, QColor other) {
  const auto light = [](const QColor& color) {
    const auto part = [](qreal x) {
      return x <= 0.04045 ? x / 12.92 : std::pow((x + 0.055) / 1.055, 2.4);
    };
    return 0.2126 * part(color.redF()) + 0.7152 * part(color.greenF()) +
           0.0722 * part(color.blueF()) + 0.05;
  };
  return std::max(light(one), light(other)) / std::min(light(one), light(other));
}

TEST(Theme, CanBeReadWithWeakEyes) {
  using Colors = ui::ThemeColors;
  const struct {
    QColor Colors::*text;
    std::vector<QColor Colors::*> grounds;
  } cases[] = {
      {&Colors::textSoft, {&Colors::page, &Colors::surface, &Colors::popup}},
      {&Colors::textHint, {&Colors::page, &Colors::surface, &Colors::field}},
      {&Colors::errorText, {&Colors::page, &Colors::surface, &Colors::popup, &Colors::errorSoft}}};
  for (const auto* colors : {&Colors::light(), &Colors::dark()})
    for (const auto& [text, grounds] : cases)
      for (const auto ground : grounds)
        EXPECT_GE(contrast(colors->*text, colors->*ground), 4.5)
            << (colors->*text).name().toStdString() << " on "
            << (colors->*ground).name().toStdString();
}

TEST(Theme, CanBeReadOnStrongColours) {
  using ui::Theme;
  const struct {
    QColor text, ground;
  } cases[] = {{Theme::colorInk(), Theme::danger()},
               {Theme::colorInk(), Theme::info()},
               {Theme::colorInk(), Theme::endForAll()},
               {Theme::colorInk(), Theme::speakingSign()},
               {Theme::colorInk(), ui::ThemeColors::dark().ownMessage},
               {Theme::colorInk(), ui::ThemeColors::dark().snack},
               {Theme::cautionInk(), Theme::caution()},
               {Theme::cautionInk(), ui::ThemeColors::dark().warning},
               {Theme::attention(), Theme::roomTile()},
               {ui::ThemeColors::light().directInk, ui::ThemeColors::light().page},
               {ui::ThemeColors::dark().directInk, ui::ThemeColors::dark().page}};
  for (const auto& [text, ground] : cases)
    EXPECT_GE(contrast(text, ground), 4.5)
        << text.name().toStdString() << " on " << ground.name().toStdString();
}

TEST(Theme, IsWideFrom900By600) {
  const struct {
    qreal width, height;
    bool wide;
  } cases[] = {{900, 600, true}, {899, 2000, false}, {1000, 599, false}};
  for (const auto& [width, height, wide] : cases) EXPECT_EQ(ui::isWideLayout(width, height), wide);
}

TEST(Theme, ADarkPartOfAWindowIsDarkInEverythingThatOpensFromIt) {
  QQmlApplicationEngine engine;
  engine.loadData(R"(
    import QtQuick
    import QtQuick.Templates as T
    import Palvora.Theme
    import Palvora.Widgets
    Window {
      id: window
      visible: true; width: 1000; height: 700
      property bool dark: true
      property alias room: room
      // The colour of each kind of thing, by where it stands.
      readonly property var inside: ({
        item: text.color, line: line.border.color, popup: popup.background.color,
        popupContent: popup.contentItem.color, made: made ? made.color : null,
        loaded: loader.item.color, repeated: repeater.itemAt(0).color, wide: text.Theme.wide })
      property Item made
      readonly property color outside: other.color
      Component { id: maker; Rectangle { color: Theme.surface } }
      Rectangle { id: other; color: Theme.surface }
      Item {
        id: room
        Theme.ofMeeting: window.dark
        Item {
          id: inner
          Rectangle { id: text; color: Theme.surface }
          Rectangle { id: line; border.color: Theme.surface }
          Loader { id: loader; sourceComponent: maker }
          Repeater { id: repeater; model: 1; Rectangle { color: Theme.surface } }
          T.Popup {
            id: popup
            parent: T.Overlay.overlay
            visible: true
            background: Rectangle { color: Theme.surface }
            contentItem: Rectangle { color: Theme.surface }
          }
        }
      }
      Component.onCompleted: made = maker.createObject(inner)
    })");
  ASSERT_FALSE(engine.rootObjects().isEmpty());
  auto* window = qobject_cast<QQuickWindow*>(engine.rootObjects().first());
  const auto expectInside = [&](const QColor& color, bool wide) {
    auto inside = window->property("inside");
    if (inside.metaType() == QMetaType::fromType<QJSValue>())
      inside = inside.value<QJSValue>().toVariant();
    const auto all = inside.toMap();
    ASSERT_EQ(all.size(), 8);
    for (auto it = all.begin(); it != all.end(); ++it) {
      if (it.key() == "wide")
        EXPECT_EQ(it.value().toBool(), wide);
      else
        EXPECT_EQ(it.value().value<QColor>(), color) << it.key().toStdString();
    }
  };
  const QColor light = ui::ThemeColors::light().surface, dark = ui::ThemeColors::dark().surface;
  expectInside(dark, true);
  EXPECT_EQ(window->property("outside").value<QColor>(), light);

  window->setProperty("dark", false);
  QSignalSpy resized(window, &QWindow::widthChanged);
  window->setWidth(600);
  EXPECT_TRUE(resized.wait());
  expectInside(light, false);
  window->setProperty("dark", true);

  // What moves takes the look of its new place.
  auto* made = window->property("made").value<QQuickItem*>();
  made->setParentItem(window->contentItem());
  EXPECT_EQ(made->property("color").value<QColor>(), light);
  made->setParentItem(window->property("room").value<QQuickItem*>());
  EXPECT_EQ(made->property("color").value<QColor>(), dark);
}

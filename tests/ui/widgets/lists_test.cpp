// Tables and lists: sorting, the keyboard, and how much of them exists.
#include <QElapsedTimer>
#include <QStandardItemModel>

#include "testing/window_driver.h"
#include "widgets_window.h"

namespace {

class Lists : public Widgets {
 protected:
  static constexpr auto table =
      "AppTable { objectName: 'table'; width: window.width; height: 400; interactive: true;"
      " onChosen: row => note(row.name);"
      " columns: [TableColumn { title: 'Name'; role: 'name'; sortable: true },"
      " TableColumn { title: 'Day'; role: 'day'; sortRole: 'order'; sortable: true },"
      " TableColumn { fixedWidth: 80; cell: AppButton {"
      " text: 'edit'; onClicked: note('edit ' + row.name) } }] }";

  void showTable(const QList<std::pair<QString, int>>& rows, int width = 1000) {
    model = std::make_unique<QStandardItemModel>();
    model->setItemRoleNames(
        {{Qt::UserRole, "name"}, {Qt::UserRole + 1, "day"}, {Qt::UserRole + 2, "order"}});
    for (const auto& [name, order] : rows) {
      auto* item = new QStandardItem;
      item->setData(name, Qt::UserRole);
      item->setData(QString("day %1").arg(order), Qt::UserRole + 1);
      item->setData(order, Qt::UserRole + 2);
      model->appendRow(item);
    }
    show(QByteArray("AppButton { text: 'before' }") + table + "AppButton { text: 'after' }", width);
    window->findChild<QObject*>("table")->setProperty("model", QVariant::fromValue(model.get()));
    QTest::qWait(0);
  }
  QString focused() const { return window->activeFocusItem()->property("text").toString(); }

  static bool inherits(const QQuickItem& item, const char* type) {
    return QByteArray(item.metaObject()->className()).startsWith(type);
  }

  std::unique_ptr<QStandardItemModel> model;
};

}  // namespace

TEST_F(Lists, ATableHasALineBetweenAllRowsAlsoWhenTheyChange) {
  showTable({{"a", 1}, {"b", 2}, {"c", 3}, {"d", 4}});
  const auto lines = [this] {
    int found = 0;
    QList<QQuickItem*> items{window->findChild<QQuickItem*>("rows")};
    for (qsizetype i = 0; i < items.size(); ++i) {
      found += items[i]->isVisible() && inherits(*items[i], "AppDivider");
      items += items[i]->childItems();
    }
    return found;
  };
  settle();
  EXPECT_EQ(lines(), 3);
  // All at once, as when a list is read again.
  model->removeRows(2, 2);
  model->insertRow(1, new QStandardItem);
  model->insertRow(3, new QStandardItem);
  settle();
  EXPECT_EQ(lines(), 3);
}

TEST_F(Lists, ATableSortsWordsNumbersAndWhatStandsBehindThem) {
  showTable({{"Room 10", 3}, {"room 9", 20}, {"Émile", 100}, {"Zoë", 1}});
  const struct {
    const char* name;
    std::initializer_list<Qt::Key> keys;
    const char* first;
    const char* last;
  } cases[] = {{"as given", {}, "Room 10", "Zoë"},
               {"by name", {Qt::Key_Return}, "Émile", "Zoë"},
               {"backwards", {Qt::Key_Return}, "Zoë", "Émile"},
               {"by day", {Qt::Key_Tab, Qt::Key_Return}, "Zoë", "Émile"}};
  press({Qt::Key_Tab, Qt::Key_Tab});
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    press(c.keys);
    auto* header = window->activeFocusItem();
    window->findChild<QQuickItem*>("rows")->forceActiveFocus();
    press({Qt::Key_Home, Qt::Key_Return, Qt::Key_End, Qt::Key_Return});
    EXPECT_EQ(log().mid(log().size() - 2), (QStringList{c.first, c.last}));
    header->forceActiveFocus();
  }
}

TEST_F(Lists, TheTitleOfANarrowColumnDoesNotRunIntoTheNext) {
  show(
      "AppTable { width: 500; height: 400; columns: [TableColumn { title: 'Name'; share: 9 },"
      " TableColumn { title: 'Responsibilities (all)'; share: 0.1; minimumWidth: 20 },"
      " TableColumn { title: 'Day'; share: 1 }] }");
  const auto* title = testing_kit::WindowDriver(*window).find("Responsibilities (all)");
  ASSERT_TRUE(title);
  EXPECT_LE(title->property("contentWidth").toReal(), title->width());
}

TEST_F(Lists, ARowHasItsTitleAlsoWhenTheWindowHasBecomeNarrow) {
  show(
      "AppTable { width: window.width; height: 400; model: ListModel { ListElement { name: 'Ada' } "
      "}"
      " columns: [TableColumn { title: 'No'; shown: window.width > 500; cell: AppText { text: '1' "
      "} },"
      " TableColumn { title: 'Name'; role: 'name'; minimumWidth: 600 }] }");
  window->resize(420, 700);
  const auto narrow = [&] {
    const auto* name = testing_kit::WindowDriver(*window).find("Ada");
    return window->width() == 420 && name && name->width() > 100;
  };
  EXPECT_TRUE(testing_kit::waitUntil(narrow));
}

TEST_F(Lists, TheTabKeyGoesThroughOneRowOnly) {
  showTable({{"a", 1}, {"b", 2}, {"c", 3}});
  press({Qt::Key_Tab, Qt::Key_Tab, Qt::Key_Tab, Qt::Key_Tab});
  EXPECT_EQ(focused(), "a, day 1");
  press({Qt::Key_Down, Qt::Key_Tab, Qt::Key_Return});
  EXPECT_EQ(log(), QStringList("edit b"));
  press({Qt::Key_Tab});
  EXPECT_EQ(focused(), "after");
  press({Qt::Key_Backtab});
  EXPECT_EQ(focused(), "b, day 2");
  press({Qt::Key_Backtab});
  EXPECT_EQ(focused(), "Day");
}

TEST_F(Lists, TheTabKeyComesBackInTheSameOrderHoweverOftenItHasPassed) {
  show(
      "AppButton { text: 'before' } RowsView { width: 400; height: 400; hasMore: true;"
      " model: ['a', 'b', 'c']; header: AppButton { text: 'header' }"
      " delegate: AppListRow { required property string modelData; text: modelData;"
      " trailing: AppButton { text: 'edit ' + modelData } } } AppButton { text: 'after' }");
  const auto walk = [&](Qt::Key key, int steps) {
    QStringList stops;
    for (int i = 0; i < steps; ++i) {
      press({key});
      stops += focused();
      EXPECT_TRUE(window->activeFocusItem()->property("visualFocus").toBool())
          << focused().toStdString();
    }
    return stops;
  };
  const QStringList forward{"before", "header", "a", "edit a", "Load more", "after"};
  EXPECT_EQ(walk(Qt::Key_Tab, 6), forward);
  EXPECT_EQ(walk(Qt::Key_Tab, 6), forward);
  EXPECT_EQ(walk(Qt::Key_Backtab, 5), QStringList({"Load more", "a", "header", "before", "after"}));
  EXPECT_EQ(walk(Qt::Key_Tab, 3).last(), "a");
  EXPECT_EQ(walk(Qt::Key_Down, 2), QStringList({"b", "c"}));
  EXPECT_EQ(walk(Qt::Key_Tab, 3), QStringList({"edit c", "Load more", "after"}));
}

TEST_F(Lists, OnlyTheRowsInSightExist) {
  QList<std::pair<QString, int>> rows;
  for (int i = 0; i < 10000; ++i) rows.append({QString("Person %1").arg(i), i});
  for (const int width : {1000, 300}) {
    showTable(rows, width);
    const auto made = [&] {
      auto* list = window->findChild<QObject*>("rows")->property("list").value<QObject*>();
      return list->property("contentItem").value<QQuickItem*>()->childItems().size();
    };
    EXPECT_GT(made(), 2);
    EXPECT_LT(made(), 40);
    window->findChild<QQuickItem*>("rows")->forceActiveFocus();
    press({Qt::Key_End, Qt::Key_Return});
    EXPECT_EQ(log(), QStringList("Person 9999"));
    EXPECT_LT(made(), 40);
  }
}

TEST_F(Lists, ARowThatGoesLeavesTheKeyboardToItsNeighbour) {
  showTable({{"a", 1}, {"b", 2}, {"c", 3}});
  const auto* shown = window->findChild<QQuickItem*>("table");
  // On a page that scrolls, a table is as high as its rows.
  const auto height = shown->implicitHeight();
  window->findChild<QQuickItem*>("rows")->forceActiveFocus();
  press({Qt::Key_Home, Qt::Key_Down});
  EXPECT_EQ(focused(), "b, day 2");
  model->removeRow(1);
  EXPECT_TRUE(testing_kit::waitUntil([&] { return shown->implicitHeight() < height; }));
  press({Qt::Key_Down, Qt::Key_Return});
  EXPECT_EQ(log(), QStringList("c"));
}

TEST_F(Lists, TheButtonsOfEveryRowTakeTheFirstPress) {
  show(
      "RowsView { objectName: 'rows'; width: 400; height: 400; model: ['a', 'b', 'c'];"
      " delegate: AppListRow { required property string modelData; text: modelData;"
      " trailing: AppButton { text: 'edit ' + modelData; onClicked: note(text) } } }");
  const auto* const list = window->findChild<QObject*>("rows")->property("list").value<QObject*>();
  const testing_kit::WindowDriver driver(*window);
  const QStringList names{"edit a", "edit b", "edit c"};
  for (const int row : {1, 0, 2}) {
    const auto* const button = driver.find(names[row]);
    ASSERT_TRUE(button);
    const QPoint middle = button->mapToScene({button->width() / 2, button->height() / 2}).toPoint();
    QTest::mousePress(window, Qt::LeftButton, {}, middle);
    // A finger on a mouse stays long enough for the list to follow the keyboard.
    EXPECT_TRUE(testing_kit::waitUntil([&] { return list->property("currentIndex") == row; }));
    QTest::mouseRelease(window, Qt::LeftButton, {}, middle);
  }
  EXPECT_EQ(log(), QStringList({"edit b", "edit a", "edit c"}));
}

#include "ui/model/keyed_list_model.h"

#include <QAbstractItemModelTester>
#include <QSignalSpy>

#include "testing/testing.h"

namespace {

struct Person {
  int id;
  QString name;
  friend bool operator==(const Person&, const Person&) = default;
};

TEST(KeyedListModel, ChangesOnlyWhatDiffers) {
  ui::KeyedListModel<Person> people([](const Person& p) { return QVariant(p.id); },
                                    {{"name", [](const Person& p) { return QVariant(p.name); }}});
  // Fails the program when the announced changes do not fit the rows.
  const QAbstractItemModelTester tester(&people,
                                        QAbstractItemModelTester::FailureReportingMode::Fatal);
  people.setRows({{1, "Ada"}, {2, "Ben"}, {3, "Cleo"}});

  QSignalSpy changed(&people, &QAbstractItemModel::dataChanged);
  QSignalSpy inserted(&people, &QAbstractItemModel::rowsInserted);
  QSignalSpy removed(&people, &QAbstractItemModel::rowsRemoved);
  QSignalSpy moved(&people, &QAbstractItemModel::rowsMoved);
  const QList<Person> next{{4, "Dora"}, {3, "Cleo"}, {1, "Ada L."}};
  people.setRows(next);
  EXPECT_EQ(people.rows(), next);
  EXPECT_EQ(changed.size(), 1);
  EXPECT_EQ(inserted.size(), 1);
  EXPECT_EQ(removed.size(), 1);
  EXPECT_EQ(moved.size(), 1);

  people.setRows(next);
  EXPECT_EQ(changed.size() + inserted.size() + removed.size() + moved.size(), 4)
      << "an equal list is no change";
}

// The rows that come or go together are told of together, and a big list costs what has changed.
TEST(KeyedListModel, FindsItsWayFromAnyListToAnyOther) {
  ui::KeyedListModel<Person> people(&Person::id, {{"name", &Person::name}});
  const QAbstractItemModelTester tester(&people,
                                        QAbstractItemModelTester::FailureReportingMode::Fatal);
  const auto list = [](const QList<int>& ids) {
    QList<Person> made;
    for (const int id : ids) made += {id, QString::number(id)};
    return made;
  };
  const struct {
    QList<int> ids;
    qsizetype signalsOfRows;
  } steps[] = {
      {{1, 2, 3, 4, 5, 6}, 1},
      {{1, 6}, 1},
      {{1, 7, 8, 9, 6}, 1},
      {{6, 9, 8, 7, 1}, 4},
      {{9, 2, 3, 7, 4}, 5},
      {{9, 9, 3}, 3},
      {{3, 9}, 2},
      {{}, 1},
      {{5}, 1},
  };
  for (const auto& [ids, expected] : steps) {
    QSignalSpy inserted(&people, &QAbstractItemModel::rowsInserted);
    QSignalSpy removed(&people, &QAbstractItemModel::rowsRemoved);
    QSignalSpy moved(&people, &QAbstractItemModel::rowsMoved);
    people.setRows(list(ids));
    EXPECT_EQ(people.rows(), list(ids));
    EXPECT_EQ(inserted.size() + removed.size() + moved.size(), expected) << ids.size();
  }
}

TEST(KeyedListModel, TurnsALongListRoundAtOnce) {
  ui::KeyedListModel<Person> people(&Person::id, {{"name", &Person::name}});
  QList<Person> rows;
  for (int i = 0; i < 10000; ++i) rows.append({i, QString::number(i)});
  people.setRows(rows);
  std::reverse(rows.begin(), rows.end());
  QSignalSpy moved(&people, &QAbstractItemModel::rowsMoved);
  people.setRows(rows);
  EXPECT_EQ(people.rows(), rows);
  EXPECT_EQ(moved.size(), 0);
}

}  // namespace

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

}  // namespace

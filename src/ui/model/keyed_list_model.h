// A list for screens that changes row by row: given a new list, it moves, adds, removes and updates
// only what differs, found by key. What a row shows is never rebuilt for its neighbour's sake.
//
//   KeyedListModel<Contact> contacts_{&Contact::id,
//                                     {{"name", &Contact::name},
//                                      {"since", [](const Contact& c) { return dayText(c.since);
//                                      }}}};
//   contacts_.setRows(list);
//
// Texts that a column makes follow the language by themselves.
#pragma once

#include <functional>
#include <optional>

#include <QAbstractListModel>

namespace ui {

namespace detail {

template <typename T>
QVariant toVariant(const T& value) {
  if constexpr (std::integral<T> && sizeof(T) == sizeof(qint64))
    return QVariant::fromValue(qint64(value));
  else
    return QVariant::fromValue(value);
}
inline QVariant toVariant(const QVariant& value) { return value; }
// What a row does not have is shown as nothing.
template <typename T>
QVariant toVariant(const std::optional<T>& value) {
  return toVariant(value.value_or(T()));
}

}  // namespace detail

class KeyedListModelBase : public QAbstractListModel {
  Q_OBJECT
  Q_PROPERTY(int count READ count NOTIFY countChanged)

 public:
  int count() const { return rowCount({}); }
  QHash<int, QByteArray> roleNames() const override { return roleNames_; }

 Q_SIGNALS:
  void countChanged();

 protected:
  KeyedListModelBase(const QList<QByteArray>& names, QObject* parent);

 private:
  QHash<int, QByteArray> roleNames_;
};

template <typename Row>
class KeyedListModel final : public KeyedListModelBase {
 public:
  // A member of the row, or a function of it.
  class Value {
   public:
    template <typename Get>
    requires std::invocable<const Get&, const Row&> Value(Get get)
        : get_([get = std::move(get)](const Row& row) {
            return detail::toVariant(std::invoke(get, row));
          }) {}
    QVariant operator()(const Row& row) const { return get_(row); }

   private:
    std::function<QVariant(const Row&)> get_;
  };
  struct Column {
    QByteArray role;
    Value value;
  };

  KeyedListModel(Value keyOf, QList<Column> columns, QObject* parent = nullptr)
      : KeyedListModelBase(namesOf(columns), parent),
        keyOf_(std::move(keyOf)),
        columns_(std::move(columns)) {}

  int rowCount(const QModelIndex& parent) const override {
    return parent.isValid() ? 0 : static_cast<int>(rows_.size());
  }
  QVariant data(const QModelIndex& index, int role) const override {
    const int column = role - Qt::UserRole;
    if (!index.isValid() || column < 0 || column >= columns_.size()) return {};
    return columns_[column].value(rows_[index.row()]);
  }

  const QList<Row>& rows() const { return rows_; }

  // Keys must differ within the list.
  void setRows(const QList<Row>& next) {
    if (updateInPlace(next)) return;
    const auto before = rows_.size();
    removeMissing(next);
    for (int at = 0; at < next.size(); ++at) place(at, next[at]);
    if (rows_.size() != before) Q_EMIT countChanged();
  }

 private:
  static QList<QByteArray> namesOf(const QList<Column>& columns) {
    QList<QByteArray> names;
    for (const auto& column : columns) names += column.role;
    return names;
  }

  // Most changes are one row's own: then only that row costs anything. False when rows have moved,
  // come or gone.
  bool updateInPlace(const QList<Row>& next) {
    if constexpr (std::equality_comparable<Row>) {
      if (next.size() != rows_.size()) return false;
      QList<int> changed;
      for (int i = 0; i < next.size(); ++i)
        if (!(rows_[i] == next[i])) changed += i;
      for (const int i : changed)
        if (keyOf_(rows_[i]) != keyOf_(next[i])) return false;
      for (const int i : changed) update(i, next[i]);
      return true;
    } else {
      return false;
    }
  }

  int find(const QVariant& key, int from) const {
    for (int i = from; i < rows_.size(); ++i)
      if (keyOf_(rows_[i]) == key) return i;
    return -1;
  }

  void removeMissing(const QList<Row>& next) {
    QList<QVariant> keys;
    for (const auto& row : next) keys += keyOf_(row);
    for (int i = static_cast<int>(rows_.size()) - 1; i >= 0; --i) {
      const auto key = keyOf_(rows_[i]);
      // Most lists keep their order, so the row is usually where it was.
      if ((i < keys.size() && keys[i] == key) || keys.contains(key)) continue;
      beginRemoveRows({}, i, i);
      rows_.removeAt(i);
      endRemoveRows();
    }
  }

  // Brings this row to its place; everything before it is in place already.
  void place(int at, const Row& row) {
    const int found = find(keyOf_(row), at);
    if (found < 0) {
      beginInsertRows({}, at, at);
      rows_.insert(at, row);
      endInsertRows();
      return;
    }
    if (found != at) {
      beginMoveRows({}, found, found, {}, at);
      rows_.move(found, at);
      endMoveRows();
    }
    update(at, row);
  }

  void update(int at, const Row& row) {
    QList<int> roles;
    for (int i = 0; i < columns_.size(); ++i)
      if (columns_[i].value(rows_[at]) != columns_[i].value(row)) roles += Qt::UserRole + i;
    rows_[at] = row;
    if (!roles.isEmpty()) Q_EMIT dataChanged(index(at), index(at), roles);
  }

  Value keyOf_;
  QList<Column> columns_;
  QList<Row> rows_;
};

}  // namespace ui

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

#include <algorithm>
#include <functional>
#include <optional>

#include <QAbstractListModel>
#include <QSet>

namespace ui {

namespace detail {

// Numbers of 64 bits are mostly ids. They go as texts: QML would round a large one to that of
// another row.
template <typename T>
QVariant toVariant(const T& value) {
  if constexpr (std::integral<T> && sizeof(T) == sizeof(qint64))
    return QString::number(value);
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

  // Keys are numbers or texts, and differ within the list.
  void setRows(const QList<Row>& next) {
    if (updateInPlace(next)) return;
    const auto before = rows_.size();
    arrange(next);
    for (int i = 0; i < next.size(); ++i) update(i, next[i]);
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

  QStringList keysOf(const QList<Row>& rows) const {
    QStringList keys;
    keys.reserve(rows.size());
    for (const auto& row : rows) keys += keyOf_(row).toString();
    return keys;
  }

  // So many rows stand elsewhere that moving them one by one would take seconds.
  static bool isShuffled(const QStringList& keys, const QStringList& wanted) {
    constexpr int many = 1000;
    if (std::min(keys.size(), wanted.size()) < many) return false;
    QHash<QString, qsizetype> places;
    for (qsizetype i = 0; i < wanted.size(); ++i) places.insert(wanted[i], i);
    qsizetype turns = 0, before = 0;
    for (const auto& key : keys) {
      const auto place = places.value(key, before);
      if (place < before) ++turns;
      before = place;
    }
    return turns >= many;
  }

  // Removes, adds and moves rows until each stands in its place. Most changes touch one place of a
  // list: the rows before and behind it stay out of the search, however many they are.
  void arrange(const QList<Row>& next) {
    QStringList keys = keysOf(rows_);
    const QStringList wanted = keysOf(next);
    if (isShuffled(keys, wanted)) {
      beginResetModel();
      rows_ = next;
      endResetModel();
      return;
    }
    const auto shorter = std::min(keys.size(), wanted.size());
    qsizetype first = 0, behind = 0;
    while (first < shorter && keys[first] == wanted[first]) ++first;
    while (behind < shorter - first &&
           keys[keys.size() - 1 - behind] == wanted[wanted.size() - 1 - behind])
      ++behind;
    const auto end = wanted.size() - behind;

    const QSet<QString> stay(wanted.begin() + first, wanted.begin() + end);
    for (auto i = keys.size() - behind; i-- > first;) {
      auto from = i;
      if (stay.contains(keys[i])) continue;
      while (from > first && !stay.contains(keys[from - 1])) --from;
      remove(keys, from, i + 1);
      i = from;
    }
    const QSet<QString> known(keys.begin() + first, keys.end() - behind);
    for (auto at = first; at < end; ++at) {
      auto last = at;
      while (last < end && !known.contains(wanted[last])) ++last;
      if (last > at) insert(keys, wanted, next, at, last);
      at = last;
      if (at < end) bring(keys, wanted, next, at);
    }
    // Only where keys did not differ.
    if (keys.size() > wanted.size()) remove(keys, end, keys.size() - behind);
  }

  void remove(QStringList& keys, qsizetype from, qsizetype end) {
    beginRemoveRows({}, static_cast<int>(from), static_cast<int>(end) - 1);
    rows_.remove(from, end - from);
    keys.remove(from, end - from);
    endRemoveRows();
  }
  void insert(QStringList& keys, const QStringList& wanted, const QList<Row>& next, qsizetype from,
              qsizetype end) {
    beginInsertRows({}, static_cast<int>(from), static_cast<int>(end) - 1);
    for (auto i = from; i < end; ++i) {
      rows_.insert(i, next[i]);
      keys.insert(i, wanted[i]);
    }
    endInsertRows();
  }
  // A row that is there already, from its old place to its new one.
  void bring(QStringList& keys, const QStringList& wanted, const QList<Row>& next, qsizetype to) {
    const auto from = keys.indexOf(wanted[to], to);
    if (from < 0) return insert(keys, wanted, next, to, to + 1);
    if (from == to) return;
    beginMoveRows({}, static_cast<int>(from), static_cast<int>(from), {}, static_cast<int>(to));
    rows_.move(from, to);
    keys.move(from, to);
    endMoveRows();
  }

  void update(int at, const Row& row) {
    if constexpr (std::equality_comparable<Row>)
      if (rows_[at] == row) return;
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

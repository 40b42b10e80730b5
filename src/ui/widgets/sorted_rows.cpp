/*
 * Sorts a model's rows by the role that sortBy names. Changes of name, direction, source model or
 * language all end in arrange, which sets up collator and role anew; lessThan then relies on both.
 */
#include "ui/widgets/sorted_rows.h"

#include "l10n/localization.h"

namespace ui {

SortedRows::SortedRows(QObject* parent) : QSortFilterProxyModel(parent) {
  connect(&l10n::Localization::instance(), &l10n::Localization::changed, this,
          &SortedRows::arrange);
}

void SortedRows::setSortBy(const QString& name) {
  if (name == sortBy_) return;
  sortBy_ = name;
  arrange();
  Q_EMIT orderChanged();
}

void SortedRows::setDescending(bool descending) {
  if (descending == descending_) return;
  descending_ = descending;
  arrange();
  Q_EMIT orderChanged();
}

void SortedRows::setSourceModel(QAbstractItemModel* model) {
  QSortFilterProxyModel::setSourceModel(model);
  arrange();
}

// Words as the chosen language orders them, and "Room 9" before "Room 10".
void SortedRows::arrange() {
  if (!sourceModel()) return;
  collator_ = QCollator(QLocale(l10n::texts().localeName()));
  collator_.setCaseSensitivity(Qt::CaseInsensitive);
  collator_.setNumericMode(true);
  // A name the model lacks gives -1 as well, and sorting by column -1 brings back the model's own
  // order.
  const int role = sortBy_.isEmpty() ? -1 : sourceModel()->roleNames().key(sortBy_.toUtf8(), -1);
  setSortRole(role);
  // Needed because sort does nothing when column and direction are the same, though role or
  // language may have changed.
  invalidate();
  sort(role < 0 ? -1 : 0, descending_ ? Qt::DescendingOrder : Qt::AscendingOrder);
}

bool SortedRows::lessThan(const QModelIndex& left, const QModelIndex& right) const {
  const QVariant a = left.data(sortRole()), b = right.data(sortRole());
  if (a.typeId() != QMetaType::QString || b.typeId() != QMetaType::QString)
    return QSortFilterProxyModel::lessThan(left, right);
  return collator_.compare(a.toString(), b.toString()) < 0;
}

}  // namespace ui

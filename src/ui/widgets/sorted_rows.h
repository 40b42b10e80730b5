// The rows of a list in the order of one of their values.
#pragma once

#include <QCollator>
#include <QQmlEngine>
#include <QSortFilterProxyModel>

namespace ui {

class SortedRows : public QSortFilterProxyModel {
  Q_OBJECT
  QML_ELEMENT
  // By its name in the model; empty for the model's own order.
  Q_PROPERTY(QString sortBy READ sortBy WRITE setSortBy NOTIFY orderChanged FINAL)
  Q_PROPERTY(bool descending READ descending WRITE setDescending NOTIFY orderChanged FINAL)
 public:
  explicit SortedRows(QObject* parent = nullptr);

  const QString& sortBy() const { return sortBy_; }
  void setSortBy(const QString& name);
  bool descending() const { return descending_; }
  void setDescending(bool descending);

  void setSourceModel(QAbstractItemModel* model) override;

 Q_SIGNALS:
  void orderChanged();

 protected:
  bool lessThan(const QModelIndex& left, const QModelIndex& right) const override;

 private:
  void arrange();

  QString sortBy_;
  bool descending_ = false;
  QCollator collator_;
};

}  // namespace ui

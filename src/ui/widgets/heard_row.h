// Tells screen readers on which row of a list the arrows stand while the keyboard stays elsewhere,
// as in a field that searches the list.
#pragma once

#include <QAccessible>
#include <QPointer>
#include <QQuickItem>

namespace ui {

class HeardRow : public QObject {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QQuickItem* row READ row WRITE setRow NOTIFY rowChanged)

 public:
  using QObject::QObject;
  QQuickItem* row() const { return row_; }
  void setRow(QQuickItem* row) {
    if (row == row_) return;
    row_ = row;
    if (row) {
      QAccessibleEvent event(row, QAccessible::Focus);
      QAccessible::updateAccessibility(&event);
    }
    Q_EMIT rowChanged();
  }

 Q_SIGNALS:
  void rowChanged();

 private:
  QPointer<QQuickItem> row_;
};

}  // namespace ui

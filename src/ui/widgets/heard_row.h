// Tells screen readers on which row of a list the arrows stand while the keyboard stays elsewhere,
// as in a field that searches the list.
#pragma once

#include <QAccessible>
#include <QPointer>
#include <QQuickItem>

#include "ui/widgets/later.h"

namespace ui {

class HeardRow : public QObject {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QQuickItem* row READ row WRITE setRow NOTIFY changed FINAL)
  // What stands in it, where the same row comes to show something else.
  Q_PROPERTY(QString text READ text WRITE setText NOTIFY changed FINAL)

 public:
  explicit HeardRow(QObject* parent = nullptr) : QObject(parent) {
    connect(this, &HeardRow::changed, &telling_, &Later::call);
    connect(&telling_, &Later::due, this, &HeardRow::tell);
  }
  QQuickItem* row() const { return row_; }
  void setRow(QQuickItem* row) {
    if (row == row_) return;
    row_ = row;
    Q_EMIT changed();
  }
  const QString& text() const { return text_; }
  void setText(const QString& text) {
    if (text == text_) return;
    text_ = text;
    Q_EMIT changed();
  }

 Q_SIGNALS:
  void changed();

 private:
  void tell() {
    if (!row_) return;
    QAccessibleEvent event(row_, QAccessible::Focus);
    QAccessible::updateAccessibility(&event);
  }

  QPointer<QQuickItem> row_;
  QString text_;
  Later telling_;  // once for a move that changes both
};

}  // namespace ui

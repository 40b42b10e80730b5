// A text as a square code. Its dots are whole pixels, so that they are sharp and equally large.
#pragma once

#include <QtQml/qqmlregistration.h>
#include <QImage>
#include <QQuickItem>

namespace ui {

class QrCode : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString text READ text WRITE setText NOTIFY textChanged FINAL)

 public:
  explicit QrCode(QQuickItem* parent = nullptr);

  const QString& text() const { return text_; }
  void setText(const QString& text);

 Q_SIGNALS:
  void textChanged();

 protected:
  QSGNode* updatePaintNode(QSGNode* node, UpdatePaintNodeData*) override;
  void geometryChange(const QRectF& next, const QRectF& before) override;

 private:
  QString text_;
  QImage dots_;
  bool isNew_ = false;  // since it was last drawn
};

}  // namespace ui

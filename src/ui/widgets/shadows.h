// The blurred pictures that shadows are drawn with.
#pragma once

#include <QColor>
#include <QObject>
#include <QQmlEngine>
#include <QUrl>

namespace ui {

class Shadows : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
 public:
  static Shadows* create(QQmlEngine* engine, QJSEngine*);

  // For a rectangle with corners of this radius, whose shadow ends `spread` outside of it.
  Q_INVOKABLE QUrl source(qreal radius, qreal spread, const QColor& color) const;
  // The side of the picture's corners; only what lies between them may be stretched.
  Q_INVOKABLE int corner(qreal radius, qreal spread) const;

 private:
  Shadows() = default;
};

}  // namespace ui

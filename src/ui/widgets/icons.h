// The artwork of the icons by name, tinted and drawn at the size that is asked for.
#pragma once

#include <QColor>
#include <QObject>
#include <QQmlEngine>
#include <QUrl>

namespace ui {

class Icons : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
 public:
  static Icons* create(QQmlEngine* engine, QJSEngine*);

  // `name` is "room/chat" or the whole asset path "assets/icons/room/chat.svg". A transparent
  // colour keeps the picture's own colours.
  Q_INVOKABLE QUrl source(const QString& name, const QColor& color) const;
  // Whether the picture points somewhere and turns round in right-to-left layouts.
  Q_INVOKABLE bool isDirectional(const QString& name) const;

 private:
  Icons() = default;
};

// The picture itself, for places outside QML (window icon, tray). Null for an unknown name.
QImage iconImage(const QString& name, const QSize& size, const QColor& color = Qt::transparent);

}  // namespace ui

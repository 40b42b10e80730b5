// The application's own drawings at any size. The toolkit's reader of files would load all its
// picture formats for the first of them, which the window would wait for.
#pragma once

#include <QObject>
#include <QQmlEngine>
#include <QUrl>

namespace ui {

class Drawings : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
 public:
  static Drawings* create(QQmlEngine* engine, QJSEngine*);

  // The asset is its whole path, such as "assets/brand/logomark.svg".
  Q_INVOKABLE QUrl source(const QString& asset) const;

 private:
  Drawings() = default;
};

}  // namespace ui

// Pictures of people: loaded once, cut round, kept on disk.
#pragma once

#include <functional>
#include <QObject>
#include <QQmlEngine>
#include <QUrl>
#include <QVariant>

namespace ui {

class Avatars : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
 public:
  static Avatars* create(QQmlEngine* engine, QJSEngine*);

  // The source for an Image; encoded bytes go before the address. Empty when there is neither.
  Q_INVOKABLE QUrl source(const QString& pictureUrl, const QVariant& imageBytes = {}) const;

  // Makes full addresses of the ones the service stores; set once at start.
  static void setAddressResolver(std::function<QString(const QString&)> resolver);

 private:
  Avatars() = default;
};

}  // namespace ui

// Pictures of people: loaded once, cut round, kept on disk.
#pragma once

#include <functional>

#include <QHash>
#include <QObject>
#include <QQmlEngine>
#include <QUrl>
#include <QVariant>

namespace ui {

class Avatars : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
  // Pictures that were replaced under their old address.
  Q_PROPERTY(int renewals READ renewals NOTIFY renewed FINAL)

 public:
  static Avatars& instance();
  static Avatars* create(QQmlEngine* engine, QJSEngine*);

  int renewals() const { return renewals_; }
  // The source for an Image; encoded bytes go before the address. Empty when there is neither. A
  // binding that names the renewals follows them.
  Q_INVOKABLE QUrl source(const QString& pictureUrl, const QVariant& imageBytes = {},
                          int renewals = 0) const;
  // There is another picture at this address from now on.
  void renew(const QString& pictureUrl);

  // Makes full addresses of the ones the service stores; set once at start.
  static void setAddressResolver(std::function<QString(const QString&)> resolver);

 Q_SIGNALS:
  void renewed();

 private:
  Avatars() = default;

  int renewals_ = 0;
  QHash<QString, int> renewedAt_;
};

}  // namespace ui

// What a choice of files needs to offer photos.
#pragma once

#include <QQmlEngine>
#include <QStandardPaths>
#include <QUrl>

#include "l10n/localization.h"

namespace ui {

class PhotoFiles : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
 public:
  // Where the user's photos are.
  Q_INVOKABLE static QUrl folder() {
    return QUrl::fromLocalFile(QStandardPaths::writableLocation(QStandardPaths::PicturesLocation));
  }

  // "Photo (*.jpg *.jpeg …)", of which the user sees the name. Letter case does not count.
  Q_INVOKABLE static QString filter(const QStringList& more = {}) {
    static const QStringList common{"jpg", "jpeg", "png", "webp", "gif", "bmp"};
    QStringList patterns;
    for (const auto& ending : common + more) patterns += QLatin1String("*.") + ending;
    return l10n::texts().chat_photo() + QLatin1String(" (") + patterns.join(u' ') + u')';
  }
};

}  // namespace ui

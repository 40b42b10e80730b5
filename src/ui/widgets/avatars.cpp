#include "ui/widgets/avatars.h"

#include "ui/widgets/picture_provider.h"

namespace ui {
namespace {

std::function<QString(const QString&)>& resolver() {
  static std::function<QString(const QString&)> function = [](const QString& url) {
    return url.trimmed();
  };
  return function;
}

}  // namespace

Avatars* Avatars::create(QQmlEngine* engine, QJSEngine*) {
  PictureProvider::addTo(*engine);
  return new Avatars;
}

QUrl Avatars::source(const QString& pictureUrl, const QVariant& imageBytes) const {
  using enum PictureProvider::Shape;
  const QByteArray bytes = imageBytes.toByteArray();
  return bytes.isEmpty() ? PictureProvider::at(QUrl(resolver()(pictureUrl)), round)
                         : PictureProvider::of(bytes, round);
}

void Avatars::setAddressResolver(std::function<QString(const QString&)> function) {
  resolver() = std::move(function);
}

}  // namespace ui

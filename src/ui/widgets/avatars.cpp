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

Avatars& Avatars::instance() {
  static Avatars avatars;
  return avatars;
}

Avatars* Avatars::create(QQmlEngine* engine, QJSEngine*) {
  PictureProvider::addTo(*engine);
  QJSEngine::setObjectOwnership(&instance(), QJSEngine::CppOwnership);
  return &instance();
}

QUrl Avatars::source(const QString& pictureUrl, const QVariant& imageBytes, int) const {
  using enum PictureProvider::Shape;
  const QByteArray bytes = imageBytes.toByteArray();
  if (!bytes.isEmpty()) return PictureProvider::of(bytes, round);
  QUrl address(resolver()(pictureUrl));
  // Nobody sends it, but nothing that is kept has it.
  if (const int renewal = renewedAt_.value(pictureUrl))
    address.setFragment(QString::number(renewal));
  return PictureProvider::at(address, round);
}

void Avatars::renew(const QString& pictureUrl) {
  renewedAt_[pictureUrl] = ++renewals_;
  Q_EMIT renewed();
}

void Avatars::setAddressResolver(std::function<QString(const QString&)> function) {
  resolver() = std::move(function);
}

}  // namespace ui

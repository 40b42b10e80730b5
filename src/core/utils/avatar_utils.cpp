#include "core/utils/avatar_utils.h"

#include <QTextBoundaryFinder>

#include "config/env_config.h"
#include "kit/uri.h"

using namespace Qt::StringLiterals;

namespace core {

std::optional<QString> resolveAvatarUrl(const QString& picture) {
  const QString path = picture.trimmed();
  if (path.isEmpty()) return std::nullopt;
  if (path.startsWith(u"http://") || path.startsWith(u"https://")) return path;
  const auto service = kit::Uri::parse(config::EnvConfig::current().apiBaseUrl);
  if (!service) return std::nullopt;
  const int usualPort = service->scheme == u"https" ? 443 : 80;
  QString origin = service->scheme + u"://"_s + service->host;
  if (service->port.value_or(usualPort) != usualPort)
    origin += u':' + QString::number(*service->port);
  return origin + (path.startsWith(u'/') ? u""_s : u"/"_s) + path;
}

QString detectImageContentType(const QByteArray& bytes) {
  if (bytes.startsWith("\x89PNG")) return u"image/png"_s;
  if (bytes.startsWith("RIFF") && bytes.size() >= 12) return u"image/webp"_s;
  return u"image/jpeg"_s;
}

// What people see as one character may be several.
QString initialsOf(const QString& name) {
  auto words = name.simplified().split(u' ', Qt::SkipEmptyParts);
  if (words.isEmpty()) return u"?"_s;
  if (words.size() > 2) words = {words.first(), words.last()};
  QString initials;
  for (const auto& word : std::as_const(words)) {
    QTextBoundaryFinder letters(QTextBoundaryFinder::Grapheme, word);
    initials += word.first(letters.toNextBoundary());
  }
  return initials.toUpper();
}

}  // namespace core

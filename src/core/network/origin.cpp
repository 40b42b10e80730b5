#include "core/network/origin.h"

#include <QUrl>

namespace core {

bool sameOrigin(const QUrl& a, const QUrl& b) {
  const auto port = [](const QUrl& url) { return url.port(url.scheme() == u"https" ? 443 : 80); };
  return a.scheme() == b.scheme() && a.host() == b.host() && port(a) == port(b);
}

}  // namespace core

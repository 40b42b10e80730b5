#include "platform/web_proxy.h"

#include <QNetworkProxyFactory>

using namespace Qt::StringLiterals;

namespace platform {

QNetworkProxy webProxyFor(const QUrl& webSocket) {
  QUrl page = webSocket;
  page.setScheme(webSocket.scheme() == u"wss" ? u"https"_s : u"http"_s);
  auto proxy = QNetworkProxyFactory::proxyForQuery(QNetworkProxyQuery(page)).value(0);
  // Only a tunnel is of use here.
  if (proxy.type() == QNetworkProxy::HttpCachingProxy) proxy.setType(QNetworkProxy::HttpProxy);
  return proxy;
}

}  // namespace platform

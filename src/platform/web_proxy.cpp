#include "platform/web_proxy.h"

#include <QNetworkProxyFactory>

using namespace Qt::StringLiterals;

namespace platform {
namespace {

bool isSecure(const QUrl& address) { return address.scheme() == u"wss"; }

QByteArray textOf(const QNetworkProxy& proxy) {
  if (proxy.type() != QNetworkProxy::HttpProxy) return {};
  QUrl address;
  address.setScheme(u"http"_s);
  address.setHost(proxy.hostName());
  address.setPort(proxy.port());
  address.setUserName(proxy.user());
  address.setPassword(proxy.password());
  return address.toEncoded();
}

}  // namespace

QNetworkProxy webProxyFor(const QUrl& webSocket) {
  QUrl page = webSocket;
  page.setScheme(isSecure(webSocket) ? u"https"_s : u"http"_s);
  auto proxy = QNetworkProxyFactory::proxyForQuery(QNetworkProxyQuery(page)).value(0);
  // Only a tunnel is of use here.
  if (proxy.type() == QNetworkProxy::HttpCachingProxy) proxy.setType(QNetworkProxy::HttpProxy);
  return proxy;
}

void nameWebProxyFor(const QUrl& webSocket) {
  const char* const name = isSecure(webSocket) ? "https_proxy" : "http_proxy";
  // What was written here before must not answer for the settings.
  static QHash<QByteArray, QByteArray> own;
  if (const auto before = own.take(name); !before.isEmpty() && qgetenv(name) == before)
    qunsetenv(name);
  const QByteArray proxy = textOf(webProxyFor(webSocket));
  if (proxy.isEmpty() || qEnvironmentVariableIsSet(name)) return;
  qputenv(name, proxy);
  own[name] = proxy;
}

}  // namespace platform

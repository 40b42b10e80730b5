// The way out through a proxy, for those who do not find it by themselves.
#pragma once

#include <QNetworkProxy>
#include <QUrl>

namespace platform {

// The proxy through which a web page comes from the server of a WebSocket: the desktop's settings
// and the environment know web pages only.
QNetworkProxy webProxyFor(const QUrl& webSocket);

}  // namespace platform

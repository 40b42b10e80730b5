// The program's own network connections, also those of its libraries. Whoever uses one that is
// ended here notices at once, and connects anew or gives up; a dead line would keep him waiting.
#pragma once

#include <QHostAddress>
#include <QList>

namespace platform {

void endConnectionsFrom(const QList<QHostAddress>& own);
void endConnectionsTo(const QList<QHostAddress>& others, quint16 port);

}  // namespace platform

// Which addresses belong together: those of one scheme, host and port.
#pragma once

class QUrl;

namespace core {

bool sameOrigin(const QUrl& a, const QUrl& b);

}  // namespace core

// Names for the files that a meeting leaves.
#pragma once

#include <QString>

namespace core {

// Whatever is no letter or digit of any script, "-", "_", "." or space becomes "_"; nothing of it
// left gives `otherwise`.
QString plainFileName(QString title, const QString& otherwise);

}  // namespace core

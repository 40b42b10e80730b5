// Files that are written anew as a whole.
#pragma once

#include <QString>

namespace platform {

// Puts these bytes in place of the file, which only this user may read, and makes its folder when
// that is missing. Gives why it could not be done: then the old file is as it was.
[[nodiscard]] QString replaceFile(const QString& path, const QByteArray& bytes);

}  // namespace platform

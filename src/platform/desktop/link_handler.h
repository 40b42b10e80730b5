// Makes the desktop open this program's own links (mondara://…) with it.
#pragma once

#include <QString>

namespace platform {

// Writes the user's launcher entry when there is none for this program yet and makes it the default
// for its links. A copy that the system's packages installed stays as it is.
void registerLinkHandler();

// A launcher entry whose command is the given program.
QString launcherEntry(const QString& program);

}  // namespace platform

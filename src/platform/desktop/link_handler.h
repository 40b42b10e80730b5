// Makes the desktop open this program's own links (mondara://…) with it.
#pragma once

#include <QString>

namespace platform {

// Writes the user's launcher entry when there is none for this program yet, and names it for the
// program's links. A copy that the system's packages installed stays as it is.
void registerLinkHandler();

// A launcher entry whose command is the given program.
QString launcherEntry(const QString& program);

// The user's list of what opens what (mimeapps.list), with that entry for the program's links. What
// the user has decided otherwise stays.
QByteArray withOwnLinks(const QByteArray& list);

}  // namespace platform

// Makes the desktop open this program's own links (mondara://…) with it.
#pragma once

#include <QString>

namespace platform {

// Names the program's launcher entry for its links: the installed one, else the user's, which is
// written then.
void registerLinkHandler();

// What the desktop knows this program by: its entry's name.
QString launcherName();

// A launcher entry whose command is the given program.
QString launcherEntry(const QString& program);

// The user's list of what opens what (mimeapps.list), with that entry for the program's links. What
// the user has decided otherwise stays.
QByteArray withOwnLinks(const QByteArray& list, const QString& entry);

}  // namespace platform

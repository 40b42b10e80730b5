// Handing files and addresses over to the rest of the desktop.
#pragma once

#include <QString>

#include "kit/task.h"

namespace platform {

// Saves a file under a free name in the downloads folder, and gives its path. Throws
// std::runtime_error when it cannot be written.
QString saveTextFile(const QString& text, const QString& suggestedName);
void showFolderOf(const QString& path);
// Both.
QString exportTextFile(const QString& text, const QString& suggestedName);

// Opens a web address in the browser. Anything else is left alone; false then, or when no browser
// takes it.
bool openWebAddress(const QString& address);
// Begins an e-mail in the program that the desktop has for them; false when there is none.
kit::Task<bool> writeEmail(QString subject, QString text);
inline void downloadFileFromUrl(const QString& address) { openWebAddress(address); }

}  // namespace platform

// Handing files and addresses over to the rest of the desktop.
#pragma once

#include <QString>

#include "kit/task.h"

namespace platform {

// Saves a file under a free name in the downloads folder, shows the folder and gives the file's
// path. Throws std::runtime_error when it cannot be written.
QString exportFile(const QByteArray& bytes, const QString& suggestedName);
QString exportTextFile(const QString& text, const QString& suggestedName);
// For files that came there in another way.
void showFolderOf(const QString& path);

// Opens a web address in the browser. Anything else is left alone; false then, or when no browser
// takes it.
bool openWebAddress(const QString& address);
// Begins an e-mail in the program that the desktop has for them; false when there is none.
kit::Task<bool> writeEmail(QString subject, QString text);
inline void downloadFileFromUrl(const QString& address) { openWebAddress(address); }

}  // namespace platform

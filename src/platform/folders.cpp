#include "platform/folders.h"

#include <QDir>
#include <QStandardPaths>

namespace platform {
namespace {

constexpr auto programFolder = "/palvora";

// What is in there concerns nobody else on this machine.
QString made(const QString& path) {
  QDir().mkpath(path);
  QFile::setPermissions(path, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
  return path;
}

// Where there can be none, or nothing can be written into it, as on a disk that is not there, the
// home folder is nearest.
QString userFolder(QStandardPaths::StandardLocation location) {
  const QString path = QStandardPaths::writableLocation(location);
  const bool isOfUse = !path.isEmpty() && QDir().mkpath(path) && QFileInfo(path).isWritable();
  return isOfUse ? path : QDir::homePath();
}

}  // namespace

QString configFolder() {
  return made(QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) +
              QLatin1StringView(programFolder));
}

QString cacheFolder() {
  return made(QStandardPaths::writableLocation(QStandardPaths::GenericCacheLocation) +
              QLatin1StringView(programFolder));
}

QString downloadsFolder() { return userFolder(QStandardPaths::DownloadLocation); }

QString videosFolder() { return userFolder(QStandardPaths::MoviesLocation); }

}  // namespace platform

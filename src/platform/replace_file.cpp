#include "platform/replace_file.h"

#include <QDir>
#include <QFileInfo>
#include <QSaveFile>

namespace platform {

QString replaceFile(const QString& path, const QByteArray& bytes) {
  QDir().mkpath(QFileInfo(path).path());
  QSaveFile file(path);
  // commit() does not notice that the last bytes found no room; flush() does.
  const bool whole = file.open(QIODevice::WriteOnly) &&
                     file.setPermissions(QFile::ReadOwner | QFile::WriteOwner) &&
                     file.write(bytes) == bytes.size() && file.flush();
  if (whole && file.commit()) return {};
  return file.errorString();
}

}  // namespace platform

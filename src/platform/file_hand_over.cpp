#include "platform/file_hand_over.h"

#include <stdexcept>

#include <QDesktopServices>
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QUrl>

#include "kit/uri.h"
#include "platform/folders.h"

using namespace Qt::StringLiterals;

namespace platform {
namespace {

// The name comes from titles that people chose.
QString safeName(QString name) {
  for (const auto c : u"/\\:*?\"<>|"_s) name.replace(c, u'_');
  name.removeIf([](QChar c) { return c.category() == QChar::Other_Control; });
  while (name.startsWith(u'.')) name.remove(0, 1);
  return name.isEmpty() ? u"export.txt"_s : name;
}

// "notes.txt", "notes (2).txt", …
QString numbered(const QString& name, int number) {
  if (number == 1) return name;
  const QFileInfo info(name);
  const QString suffix = info.suffix().isEmpty() ? QString() : u'.' + info.suffix();
  return info.completeBaseName() + u" ("_s + QString::number(number) + u')' + suffix;
}

}  // namespace

QString exportFile(const QByteArray& bytes, const QString& suggestedName) {
  const QDir folder(downloadsFolder());
  folder.mkpath(u"."_s);
  const QString name = safeName(suggestedName);
  QFile file;
  for (int number = 1; number < 1000; ++number) {
    file.setFileName(folder.filePath(numbered(name, number)));
    // NewOnly never touches a file that is there.
    if (file.open(QIODevice::WriteOnly | QIODevice::NewOnly) || !file.exists()) break;
  }
  if (!file.isOpen() || file.write(bytes) != bytes.size() || !file.flush())
    throw std::runtime_error(file.errorString().toStdString());
  QDesktopServices::openUrl(QUrl::fromLocalFile(folder.path()));
  return file.fileName();
}

QString exportTextFile(const QString& text, const QString& suggestedName) {
  return exportFile(text.toUtf8(), suggestedName);
}

bool openWebAddress(const QString& address) {
  return kit::isWebAddress(address) && QDesktopServices::openUrl(QUrl(address.trimmed()));
}

}  // namespace platform

#include "platform/new_file.h"

#include <stdexcept>

#include <QDir>
#include <QFileInfo>

#include "kit/text.h"
#include "platform/folders.h"

using namespace Qt::StringLiterals;

namespace platform {
namespace {

constexpr int mostTries = 1000;
// Of 255 that most disks allow; the rest is for a number and ".part".
constexpr qsizetype longestName = 230;

// Names come from titles that people chose.
QString safeName(QString name) {
  name = kit::withoutTurns(name);
  for (const auto c : u"/\\:*?\"<>|"_s) name.replace(c, u'_');
  name.removeIf([](QChar c) { return c.category() == QChar::Other_Control; });
  while (name.startsWith(u'.')) name.remove(0, 1);
  auto dot = name.lastIndexOf(u'.');
  if (dot < 0 || name.size() - dot > 10) dot = name.size();
  while (dot > 0 && name.toUtf8().size() > longestName) {
    const qsizetype step = name[dot - 1].isLowSurrogate() && dot > 1 ? 2 : 1;
    name.remove(dot -= step, step);
  }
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

NewFile::NewFile(const QString& suggestedName) : name_(safeName(suggestedName)) {
  const QDir folder(downloadsFolder());
  for (int number = 1; number < mostTries; ++number) {
    file_.setFileName(folder.filePath(numbered(name_, number) + u".part"_s));
    // NewOnly never touches a file that is there.
    if (file_.open(QIODevice::WriteOnly | QIODevice::NewOnly)) return;
    if (!file_.exists()) break;
  }
  throw std::runtime_error(file_.errorString().toStdString());
}

NewFile::~NewFile() {
  if (!file_.isOpen()) return;
  // QFile removes nothing that it could not write to its end.
  file_.close();
  QFile::remove(file_.fileName());
}

void NewFile::write(const QByteArray& bytes) {
  if (file_.write(bytes) != bytes.size())
    throw std::runtime_error(file_.errorString().toStdString());
}

QString NewFile::finish() {
  if (!file_.flush()) throw std::runtime_error(file_.errorString().toStdString());
  const QDir folder = QFileInfo(file_).dir();
  const QString part = file_.fileName();
  for (int number = 1; number < mostTries; ++number) {
    const QString path = folder.filePath(numbered(name_, number));
    // Never in place of another file.
    if (QFile::rename(part, path)) {
      file_.close();
      return path;
    }
    if (!QFile::exists(path)) break;
  }
  throw std::runtime_error("The file cannot be given its name");
}

}  // namespace platform

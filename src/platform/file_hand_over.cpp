#include "platform/file_hand_over.h"

#include <stdexcept>

#include <QDesktopServices>
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QProcess>
#include <QStandardPaths>
#include <QUrl>

#include "kit/text.h"
#include "kit/uri.h"
#include "platform/folders.h"

using namespace Qt::StringLiterals;

namespace platform {
namespace {

// The name comes from titles that people chose.
QString safeName(QString name) {
  name = kit::withoutTurns(name);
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

// The desktop's opener starts and says nothing when there is no program to hand the address to.
bool hasProgramFor(const QString& scheme) {
  QProcess question;
  question.start(u"xdg-mime"_s, {u"query"_s, u"default"_s, u"x-scheme-handler/"_s + scheme});
  // Without an answer the opener gets the benefit of the doubt.
  if (!question.waitForFinished(1000)) return true;
  return !question.readAllStandardOutput().trimmed().isEmpty();
}

bool hasBrowser() {
  if (!qEnvironmentVariableIsEmpty("BROWSER")) return true;
  for (const auto& program : {u"x-www-browser"_s, u"firefox"_s, u"chromium"_s, u"google-chrome"_s})
    if (!QStandardPaths::findExecutable(program).isEmpty()) return true;
  return hasProgramFor(u"https"_s);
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
  return kit::isWebAddress(address) && QDesktopServices::openUrl(QUrl(address.trimmed())) &&
         hasBrowser();
}

bool writeEmail(const QString& subject, const QString& text) {
  const QString address = u"mailto:?subject="_s + kit::encodeSegment(subject) + u"&body="_s +
                          kit::encodeSegment(text);
  return hasProgramFor(u"mailto"_s) && QDesktopServices::openUrl(QUrl(address));
}

}  // namespace platform

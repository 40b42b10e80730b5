#include "platform/desktop/link_handler.h"

#include <QCoreApplication>
#include <QFile>
#include <QProcess>
#include <QRegularExpression>
#include <QStandardPaths>

#include "kit/log.h"
#include "platform/replace_file.h"

using namespace Qt::StringLiterals;

namespace platform {
namespace {

const QString entryName = u"palvora.desktop"_s;

QByteArray contentOf(const QString& path) {
  QFile file(path);
  return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

// An argument for the "Exec" key: quoted for its command line, then escaped as every text there.
// Where xdg-open reads the entry itself, it knows no quotes: they stand only where they must.
QString quoted(const QString& argument) {
  static const QRegularExpression plain(u"^[\\w/.,:@+=-]+$"_s,
                                        QRegularExpression::UseUnicodePropertiesOption);
  if (plain.match(argument).hasMatch()) return argument;
  QString result = u"\""_s;
  for (const QChar c : argument) {
    if (u"\"`$\\"_s.contains(c)) result += u'\\';
    result += c;
  }
  result += u'"';
  return result.replace(u'\\', u"\\\\"_s).replace(u'%', u"%%"_s);
}

}  // namespace

QString launcherEntry(const QString& program) {
  return QString::fromUtf8(contentOf(u":/palvora/palvora.desktop"_s))
      .replace("Exec=palvora "_L1, u"Exec="_s + quoted(program) + u' ');
}

void registerLinkHandler() {
  const QString folder = QStandardPaths::writableLocation(QStandardPaths::ApplicationsLocation);
  const QString path = folder + u'/' + entryName;
  const QString found = QStandardPaths::locate(QStandardPaths::ApplicationsLocation, entryName);
  if (!found.isEmpty() && found != path) return;

  const QByteArray entry = launcherEntry(QCoreApplication::applicationFilePath()).toUtf8();
  if (contentOf(path) == entry) return;
  if (const QString failure = replaceFile(path, entry); !failure.isEmpty())
    return kit::logWarning(u"[host] links will not open this program: "_s + failure);
  const QString icon = QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) +
                       u"/icons/hicolor/scalable/apps/palvora.svg"_s;
  if (const QString failure = replaceFile(icon, contentOf(u":/palvora/palvora.svg"_s));
      !failure.isEmpty())
    kit::logInfo(u"[host] the launcher has no icon: "_s + failure);

  QStringList command{u"default"_s, entryName};
  for (const auto* scheme : {"mondara", "mondara-dev", "mondara-qa"})
    command += u"x-scheme-handler/"_s + QLatin1StringView(scheme);
  QProcess::startDetached(u"xdg-mime"_s, command);
}

}  // namespace platform

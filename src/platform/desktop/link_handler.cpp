#include "platform/desktop/link_handler.h"

#include <algorithm>
#include <array>

#include <QCoreApplication>
#include <QFile>
#include <QRegularExpression>
#include <QStandardPaths>

#include "kit/log.h"
#include "platform/replace_file.h"

using namespace Qt::StringLiterals;

namespace platform {
namespace {

const QString installedEntry = u"palvora.desktop"_s;
// Of a program that nobody has installed. Under a name of its own it never hides one that somebody
// installs later.
const QString ownEntry = u"palvora-portable.desktop"_s;
constexpr const char* schemes[] = {"mondara", "mondara-dev", "mondara-qa"};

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

// Whether an entry names the place of a program that is gone.
bool isAbandoned(const QByteArray& entry) {
  static const QRegularExpression command(u"^Exec=\"?(/[^\"]*?)\"? %u$"_s,
                                          QRegularExpression::MultilineOption);
  const auto found = command.match(QString::fromUtf8(entry));
  return found.hasMatch() && !QFile::exists(found.captured(1));
}

// Groups of lines "type=program;program;".
class Associations {
 public:
  explicit Associations(const QByteArray& list) : lines_(list.split('\n')) {}

  QByteArray text() const { return lines_.join('\n'); }

  bool has(const QByteArray& group, const QByteArray& type, const QByteArray& program) const {
    const auto line = find(group, type);
    return line >= 0 && programsOf(line).contains(program);
  }

  // Behind those that are there already.
  void add(const QByteArray& group, const QByteArray& type, const QByteArray& program) {
    auto line = find(group, type);
    if (line < 0) lines_.insert(line = beginOf(group), type + '=');
    auto programs = programsOf(line);
    if (programs.contains(program)) return;
    programs += program;
    lines_[line] = type + '=' + programs.join(';') + ';';
  }

 private:
  qsizetype find(const QByteArray& group, const QByteArray& type) const {
    const auto title = lines_.indexOf('[' + group + ']');
    for (auto line = title + 1; title >= 0 && line < lines_.size(); ++line) {
      if (lines_[line].startsWith('[')) break;
      if (lines_[line].split('=').first().trimmed() == type) return line;
    }
    return -1;
  }

  QByteArrayList programsOf(qsizetype line) const {
    auto programs = lines_[line].sliced(lines_[line].indexOf('=') + 1).trimmed().split(';');
    programs.removeAll(QByteArray());
    return programs;
  }

  qsizetype beginOf(const QByteArray& group) {
    const QByteArray title = '[' + group + ']';
    if (!lines_.contains(title)) {
      if (lines_.last().isEmpty()) lines_.removeLast();
      lines_ += {title, QByteArray()};
    }
    return lines_.indexOf(title) + 1;
  }

  QByteArrayList lines_;
};

// These two answer what went wrong; empty: nothing.

QString writeLauncher(const QString& path) {
  const QByteArray entry = launcherEntry(QCoreApplication::applicationFilePath()).toUtf8();
  if (contentOf(path) == entry) return {};
  const QString icon = QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) +
                       u"/icons/hicolor/scalable/apps/palvora.svg"_s;
  if (const QString failure = replaceFile(icon, contentOf(u":/palvora/palvora.svg"_s));
      !failure.isEmpty())
    kit::logInfo(u"[host] the launcher has no icon: "_s + failure);
  return replaceFile(path, entry);
}

QString nameOwnLinks(const QString& entry) {
  QFile list(QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) +
             u"/mimeapps.list"_s);
  QByteArray before;
  if (list.exists()) {
    // It holds the user's choices for all programs: nothing takes the place of what was not read.
    if (list.open(QIODevice::ReadOnly)) before = list.readAll();
    if (list.error() != QFileDevice::NoError) return list.errorString();
  }
  const QByteArray after = withOwnLinks(before, entry);
  return after == before ? QString() : replaceFile(list.fileName(), after);
}

}  // namespace

QString launcherName() {
  const bool isInstalled =
      !QStandardPaths::locate(QStandardPaths::ApplicationsLocation, installedEntry).isEmpty();
  return (isInstalled ? installedEntry : ownEntry).section(u'.', 0, 0);
}

QString launcherEntry(const QString& program) {
  // Without its program the desktop shows no entry.
  return QString::fromUtf8(contentOf(u":/palvora/palvora.desktop"_s))
      .replace("Exec=palvora "_L1, u"TryExec="_s + QString(program).replace(u'\\', u"\\\\"_s) +
                                       u"\nExec="_s + quoted(program) + u' ');
}

QByteArray withOwnLinks(const QByteArray& list, const QString& entry) {
  Associations associations(list);
  const QByteArray program = entry.toUtf8();
  for (const auto* scheme : schemes) {
    const QByteArray type = QByteArray("x-scheme-handler/") + scheme;
    if (std::ranges::any_of(std::array{installedEntry, ownEntry}, [&](const QString& name) {
          return associations.has("Removed Associations", type, name.toUtf8());
        }))
      continue;
    // Some ask for the default program, others let choose among those that are known.
    for (const auto* group : {"Default Applications", "Added Associations"})
      associations.add(group, type, program);
  }
  return associations.text();
}

void registerLinkHandler() {
  const QString folder =
      QStandardPaths::writableLocation(QStandardPaths::ApplicationsLocation) + u'/';
  // Earlier versions wrote theirs in the place of an installed one.
  if (isAbandoned(contentOf(folder + installedEntry))) QFile::remove(folder + installedEntry);
  const QString entry = launcherName() + u".desktop"_s;
  QString failure;
  if (entry == ownEntry)
    failure = writeLauncher(folder + ownEntry);
  else
    QFile::remove(folder + ownEntry);
  if (failure.isEmpty()) failure = nameOwnLinks(entry);
  if (!failure.isEmpty()) kit::logWarning(u"[host] links will not open this program: "_s + failure);
}

}  // namespace platform

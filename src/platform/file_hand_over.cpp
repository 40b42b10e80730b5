#include "platform/file_hand_over.h"

#include <optional>

#include <QDesktopServices>
#include <QFileInfo>
#include <QProcess>
#include <QStandardPaths>
#include <QUrl>

#include "kit/uri.h"
#include "kit/worker.h"
#include "platform/new_file.h"

using namespace Qt::StringLiterals;

namespace platform {
namespace {

std::optional<QByteArray> answerOf(const QString& program, const QStringList& question,
                                   int milliseconds) {
  QProcess asked;
  asked.start(program, question);
  if (!asked.waitForFinished(milliseconds)) return std::nullopt;
  return asked.readAllStandardOutput().trimmed();
}

// The desktop's opener starts and says nothing when there is no program to hand the address to.
bool hasProgramFor(const QString& scheme, int milliseconds) {
  auto program = answerOf(
      u"xdg-mime"_s, {u"query"_s, u"default"_s, u"x-scheme-handler/"_s + scheme}, milliseconds);
  // Xfce's stands for the mail program that was chosen, and asks for one when there is none.
  if (program == "xfce4-mail-reader.desktop")
    program = answerOf(u"xfce4-mime-helper"_s, {u"--query"_s, u"MailReader"_s}, milliseconds);
  // Without an answer the opener gets the benefit of the doubt.
  return !program || !program->isEmpty();
}

bool hasBrowser() {
  if (!qEnvironmentVariableIsEmpty("BROWSER")) return true;
  for (const auto& program : {u"x-www-browser"_s, u"firefox"_s, u"chromium"_s, u"google-chrome"_s})
    if (!QStandardPaths::findExecutable(program).isEmpty()) return true;
  return hasProgramFor(u"https"_s, 1000);
}

}  // namespace

QString saveTextFile(const QString& text, const QString& suggestedName) {
  NewFile file(suggestedName);
  file.write(text.toUtf8());
  return file.finish();
}

void showFolderOf(const QString& path) {
  QDesktopServices::openUrl(QUrl::fromLocalFile(QFileInfo(path).path()));
}

QString exportTextFile(const QString& text, const QString& suggestedName) {
  const QString path = saveTextFile(text, suggestedName);
  showFolderOf(path);
  return path;
}

bool openWebAddress(const QString& address) {
  return kit::isWebAddress(address) && QDesktopServices::openUrl(QUrl(address.trimmed())) &&
         hasBrowser();
}

kit::Task<bool> writeEmail(QString subject, QString text) {
  const QString address = u"mailto:?subject="_s + kit::encodeSegment(subject) + u"&body="_s +
                          kit::encodeSegment(text);
  const bool hasProgram = co_await kit::inWorker([] { return hasProgramFor(u"mailto"_s, 10'000); });
  co_return hasProgram && QDesktopServices::openUrl(QUrl(address));
}

}  // namespace platform

#include "platform/file_hand_over.h"

#include <QDesktopServices>
#include <QFile>
#include <QTemporaryDir>
#include <QUrl>

#include "platform/folders.h"
#include "testing/testing.h"

using namespace platform;
using namespace Qt::StringLiterals;

namespace {

// Takes the desktop's place for as long as it lives.
class Desktop : public QObject {
  Q_OBJECT

 public:
  Desktop() {
    for (const auto& scheme : schemes) QDesktopServices::setUrlHandler(scheme, this, "open");
  }
  ~Desktop() override {
    for (const auto& scheme : schemes) QDesktopServices::unsetUrlHandler(scheme);
  }
  Q_INVOKABLE void open(const QUrl& url) { opened += url.toString(); }

  const QStringList schemes{u"https"_s, u"file"_s, u"mailto"_s};
  QStringList opened;
};

TEST(FileHandOver, OnlyWebAddressesAreOpened) {
  Desktop desktop;
  for (const auto& address : {u"file:///etc/passwd"_s, u"mailto:a@b.test"_s, u"%"_s, u"notes.txt"_s,
                              u" https://h.test/a "_s})
    downloadFileFromUrl(address);
  EXPECT_EQ(desktop.opened, QStringList{u"https://h.test/a"_s});
}

TEST(FileHandOver, WithoutAProgramForItNothingWasOpened) {
  Desktop desktop;
  const QTemporaryDir programs;
  const auto answer = [&](const char* script, const QString& program = u"xdg-mime"_s) {
    QFile file(programs.filePath(program));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(script);
    file.setPermissions(QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
  };
  const QByteArray path = qgetenv("PATH"), browser = qgetenv("BROWSER");
  qunsetenv("BROWSER");
  qputenv("PATH", programs.path().toUtf8());
  answer("#!/bin/sh\n");
  const bool opened = openWebAddress(u"https://h.test"_s);
  answer("#!/bin/sh\necho firefox.desktop\n");
  const bool openedByBrowser = openWebAddress(u"https://h.test"_s);
  answer("#!/bin/sh\n/bin/sleep 1.2\n");
  auto writing = writeEmail(u"Stand-up"_s, u"Come"_s);
  EXPECT_FALSE(writing.done()) << "the window goes on meanwhile";
  EXPECT_FALSE(testing_kit::await(std::move(writing)));
  answer("#!/bin/sh\necho xfce4-mail-reader.desktop\n");
  answer("#!/bin/sh\nexit 1\n", u"xfce4-mime-helper"_s);
  EXPECT_FALSE(testing_kit::await(writeEmail(u"Stand-up"_s, u"Come"_s))) << "it would ask for one";
  answer("#!/bin/sh\necho thunderbird\n", u"xfce4-mime-helper"_s);
  EXPECT_TRUE(testing_kit::await(writeEmail(u"Stand-up"_s, u"Come"_s)));
  qputenv("PATH", path);
  if (!browser.isEmpty()) qputenv("BROWSER", browser);
  EXPECT_FALSE(opened);
  EXPECT_TRUE(openedByBrowser);
}

TEST(FileHandOver, AnExportNeverReplacesAFile) {
  Desktop desktop;
  const QString first = exportTextFile(u"één"_s, u"../chat: a/b.txt"_s);
  const QString second = exportTextFile(u"two"_s, u"../chat: a/b.txt"_s);
  EXPECT_EQ(first, downloadsFolder() + u"/_chat_ a_b.txt"_s);
  EXPECT_EQ(second, downloadsFolder() + u"/_chat_ a_b (2).txt"_s);
  QFile file(first);
  ASSERT_TRUE(file.open(QIODevice::ReadOnly));
  EXPECT_EQ(QString::fromUtf8(file.readAll()), u"één"_s);
  EXPECT_EQ(desktop.opened.size(), 2);
}

}  // namespace

#include "file_hand_over_test.moc"

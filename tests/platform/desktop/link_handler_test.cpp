#include "platform/desktop/link_handler.h"

#include <QDir>
#include <QScopeGuard>
#include <QStandardPaths>
#include <QTemporaryDir>

#include "testing/testing.h"

using namespace Qt::StringLiterals;

namespace {

// A variable of the environment, for a while.
class Variable {
 public:
  Variable(const char* name, const QString& value) : name_(name), before_(qgetenv(name)) {
    qputenv(name_, value.toUtf8());
  }
  ~Variable() { before_.isEmpty() ? qunsetenv(name_) : qputenv(name_, before_); }

 private:
  const char* name_;
  QByteArray before_;
};

void writeEntry(const QString& path, const QByteArray& text) {
  QDir().mkpath(QFileInfo(path).path());
  QFile file(path);
  ASSERT_TRUE(file.open(QIODevice::WriteOnly));
  file.write(text);
}

TEST(LinkHandlerTest, TheProgramsPathSurvivesTheEntry) {
  const struct {
    QString program;
    QString line;
  } cases[] = {
      {u"/usr/bin/palvora"_s, u"Exec=/usr/bin/palvora %u"_s},
      {u"/home/a b/100%"_s, uR"(Exec="/home/a b/100%%" %u)"_s},
      {uR"(/o/a"b$c\d)"_s, uR"(Exec="/o/a\\"b\\$c\\\\d" %u)"_s},
  };
  for (const auto& [program, line] : cases)
    EXPECT_TRUE(platform::launcherEntry(program).split(u'\n').contains(line))
        << platform::launcherEntry(program).toStdString();
}

TEST(LinkHandlerTest, TheUsersListNamesTheProgramAndKeepsWhatItSays) {
  EXPECT_EQ(platform::withOwnLinks("", u"palvora.desktop"_s),
            "[Default Applications]\n"
            "x-scheme-handler/mondara-qa=palvora.desktop;\n"
            "x-scheme-handler/mondara-dev=palvora.desktop;\n"
            "x-scheme-handler/mondara=palvora.desktop;\n"
            "[Added Associations]\n"
            "x-scheme-handler/mondara-qa=palvora.desktop;\n"
            "x-scheme-handler/mondara-dev=palvora.desktop;\n"
            "x-scheme-handler/mondara=palvora.desktop;\n");
  const QByteArray list = platform::withOwnLinks(
      "# by hand\n"
      "[Added Associations]\n"
      "image/png=viewer.desktop;\n"
      "x-scheme-handler/mondara=other.desktop\n"
      "\n"
      "[Default Applications]\n"
      "x-scheme-handler/mondara=other.desktop\n"
      "[Removed Associations]\n"
      "x-scheme-handler/mondara-qa=palvora.desktop;",
      u"palvora.desktop"_s);
  EXPECT_EQ(list,
            "# by hand\n"
            "[Added Associations]\n"
            "x-scheme-handler/mondara-dev=palvora.desktop;\n"
            "image/png=viewer.desktop;\n"
            "x-scheme-handler/mondara=other.desktop;palvora.desktop;\n"
            "\n"
            "[Default Applications]\n"
            "x-scheme-handler/mondara-dev=palvora.desktop;\n"
            "x-scheme-handler/mondara=other.desktop;palvora.desktop;\n"
            "[Removed Associations]\n"
            "x-scheme-handler/mondara-qa=palvora.desktop;");
  EXPECT_EQ(platform::withOwnLinks(list, u"palvora.desktop"_s), list);
}

// A desktop reads the launchers in the user's folder first, so none of them may stand in the way of
// an installed one.
TEST(LinkHandlerTest, TheInstalledProgramOpensTheLinksWhateverStoodThereBefore) {
  const QTemporaryDir home;
  const QString user = home.filePath(u"user/applications/"_s);
  const QString system = home.filePath(u"system/applications/"_s);
  const Variable userFolder("XDG_DATA_HOME", home.filePath(u"user"_s));
  const Variable systemFolder("XDG_DATA_DIRS", home.filePath(u"system"_s));
  const Variable settings("XDG_CONFIG_HOME", home.filePath(u"config"_s));
  const auto opener = [&] {
    QFile list(home.filePath(u"config/mimeapps.list"_s));
    return list.open(QIODevice::ReadOnly) ? list.readAll() : QByteArray();
  };
  QStandardPaths::setTestModeEnabled(false);
  const auto back = qScopeGuard([] { QStandardPaths::setTestModeEnabled(true); });
  platform::registerLinkHandler();
  EXPECT_TRUE(QFile::exists(user + u"palvora-portable.desktop"_s));
  EXPECT_TRUE(opener().contains("mondara=palvora-portable.desktop;"));

  writeEntry(user + u"palvora.desktop"_s, platform::launcherEntry(u"/gone/palvora"_s).toUtf8());
  writeEntry(system + u"palvora.desktop"_s, "[Desktop Entry]\nExec=palvora %u\n");
  platform::registerLinkHandler();
  EXPECT_EQ(QDir(user).entryList(QDir::Files), QStringList());
  EXPECT_TRUE(opener().contains("palvora.desktop;"));
}

}  // namespace

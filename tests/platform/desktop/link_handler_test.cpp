#include "platform/desktop/link_handler.h"

#include "testing/testing.h"

using namespace Qt::StringLiterals;

namespace {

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
  EXPECT_EQ(platform::withOwnLinks(""),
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
      "x-scheme-handler/mondara-qa=palvora.desktop;");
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
  EXPECT_EQ(platform::withOwnLinks(list), list);
}

}  // namespace

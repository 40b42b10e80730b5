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

}  // namespace

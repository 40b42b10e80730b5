#include "kit/json.h"
#include "testing/testing.h"

using kit::parseJson;
using namespace Qt::StringLiterals;

namespace {

TEST(Json, BrokenCharactersCostOnlyThemselves) {
  const std::pair<QByteArray, QString> cases[] = {
      {R"("a\ud83d")", u"a\ufffd"_s},
      {R"("\ude00b\ud83d\ud83d\ude00")", u"\ufffdb\ufffd😀"_s},
      {R"("\\ud83d \ud83dx")", u"\\ud83d \ufffdx"_s},
      {"\"\xff!\"", u"\ufffd!"_s},
  };
  for (const auto& [text, read] : cases) {
    const auto value = parseJson(text);
    ASSERT_TRUE(value) << text.toStdString();
    EXPECT_EQ(value->get<QString>(), read);
  }
  EXPECT_FALSE(parseJson(QByteArray(R"({"a": "\ud83d")")));
}

TEST(Json, NamesCannotTurnWhatStandsAroundThem) {
  const std::pair<QByteArray, QString> cases[] = {
      {R"("invoice\u202Efdp.exe")", u"invoicefdp.exe"_s},
      {"\"Ann\u202E\"", u"Ann"_s},
      {R"("\u2068علي\u2069 wrote \u2067more")", u"\u2068علي\u2069 wrote \u2067more\u2069"_s},
      {R"("\u2069a")", u"a"_s},
      {R"("نعم\u200F!")", u"نعم\u200F!"_s},
  };
  for (const auto& [text, read] : cases) EXPECT_EQ(parseJson(text)->get<QString>(), read);
}

TEST(Json, AbsurdNestingIsRefused) {
  const QByteArray open(50'000, '['), close(50'000, ']');
  EXPECT_FALSE(parseJson(open + close));
  EXPECT_TRUE(parseJson(QByteArray("[") + R"("\"[[[", )" + "\"" + open + "\", [[{}]]]"));
  QByteArray flat = "[[]";
  for (int i = 0; i < 2000; ++i) flat += ",[{}]";
  EXPECT_TRUE(parseJson(flat + "]"));
}

}  // namespace

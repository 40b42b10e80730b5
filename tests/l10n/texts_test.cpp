// The text files themselves: what a translation must keep of the English text.
#include <fstream>
#include <nlohmann/json.hpp>
#include <QDirIterator>
#include <QRegularExpression>
#include <QSet>

#include "testing/testing.h"

namespace {

using Json = nlohmann::ordered_json;

Json read(const std::string& name) {
  std::ifstream file(std::string(TEXTS_FOLDER) + "/" + name);
  return Json::parse(file);
}

QSet<QString> parametersIn(const QString& text) {
  static const QRegularExpression hole(QStringLiteral("\\{([^}]*)\\}"));
  QSet<QString> found;
  for (const auto& match : hole.globalMatch(text)) found << match.captured(1);
  return found;
}

QStringList wordsOf(QString text) {
  static const QRegularExpression noWord(
      QStringLiteral("https?://\\S+|\\{\\d\\}|[^\\p{L}\\p{M}']+"));
  return text.replace(noWord, QStringLiteral(" ")).split(u' ', Qt::SkipEmptyParts);
}

QString outerBlanks(const QString& text) {
  return QStringLiteral("%1%2").arg(text.front().isSpace()).arg(text.back().isSpace());
}

class Texts : public testing::TestWithParam<std::string> {
 protected:
  const Json english = read("texts/en.json");
  const Json parameters = read("parameters.json");
  const Json own = read("texts/" + GetParam() + ".json");

  // Calls back with each form of each text: the key, the form ("" for a fixed text), both texts.
  void eachForm(const std::function<void(const std::string&, const std::string&, const QString&,
                                         const QString&)>& check) {
    for (const auto& [key, value] : own.items()) {
      if (!value.is_object()) {
        check(key, "", QString::fromStdString(english[key]), QString::fromStdString(value));
        continue;
      }
      for (const auto& [form, text] : value.items()) {
        const auto& source =
            english[key].contains(form) ? english[key][form] : english[key]["other"];
        check(key, form, QString::fromStdString(source), QString::fromStdString(text));
      }
    }
  }
};

}  // namespace

TEST_P(Texts, HasTheKeysAndPluralFormsOfTheEnglishTexts) {
  for (const auto& [key, value] : english.items()) {
    ASSERT_TRUE(own.contains(key)) << key << " is missing";
    ASSERT_EQ(own[key].is_object(), value.is_object()) << key;
    if (!value.is_object()) continue;
    for (const auto& [form, _] : value.items()) {
      EXPECT_TRUE(own[key].contains(form)) << key << " has no form for " << form;
    }
    if (GetParam() != "ar") {
      EXPECT_EQ(own[key].size(), value.size()) << key;
    }
  }
  EXPECT_EQ(own.size(), english.size());
}

TEST_P(Texts, UsesEveryParameterAndNoOther) {
  eachForm([&](const auto& key, const auto& form, const QString& source, const QString& text) {
    QSet<QString> expected;
    const int count = parameters.contains(key) ? int(parameters[key].size()) : 0;
    for (int i = 1; i <= count; ++i) expected << QString::number(i);
    const QSet<QString> found = parametersIn(text);
    EXPECT_TRUE((expected + found) == expected) << key << ": " << text.toStdString();
    // The forms for no, one or two things may say the number in words.
    const bool inWords = form == "zero" || form == "one" || form == "two";
    if (!inWords) {
      EXPECT_EQ(found, parametersIn(source)) << key << ": " << text.toStdString();
    }
  });
}

TEST_P(Texts, KeepsOuterBlanks) {
  eachForm([&](const auto& key, const auto&, const QString& source, const QString& text) {
    ASSERT_FALSE(text.isEmpty()) << key;
    EXPECT_EQ(outerBlanks(text), outerBlanks(source)) << key;
  });
}

TEST_P(Texts, IsTranslated) {
  if (GetParam() == "en") return;
  const bool otherScript = GetParam() != "es" && GetParam() != "fr";
  // Single words can be the same in a neighbouring language; in another script only names are.
  static const QSet<QString> names{"Android", "Apple",   "Bluetooth", "DEGRADED", "Google",
                                   "ID",      "IP",      "Java",      "Linux",    "REC",
                                   "UP",      "Windows", "iOS",       "macOS"};
  eachForm([&](const auto& key, const auto&, const QString& source, const QString& text) {
    if (text != source) return;
    const QStringList words = wordsOf(text);
    const bool name = std::all_of(words.begin(), words.end(),
                                  [](const QString& word) { return names.contains(word); });
    EXPECT_TRUE(name || (!otherScript && words.size() == 1)) << key << ": " << text.toStdString();
  });
}

// A name that does not exist reads as an empty text.
TEST(TextsInScreens, Exist) {
  static const QRegularExpression name(QStringLiteral("\\bTexts\\.(\\w+)"));
  static const QSet<QString> others{"language", "rightToLeft"};
  const Json english = read("texts/en.json");
  const Json aliases = read("aliases.json");
  int found = 0;
  for (QDirIterator file(SCREENS_FOLDER, {"*.qml"}, QDir::Files, QDirIterator::Subdirectories);
       file.hasNext();) {
    QFile page(file.next());
    ASSERT_TRUE(page.open(QIODevice::ReadOnly));
    for (const auto& match : name.globalMatch(QString::fromUtf8(page.readAll()))) {
      const std::string key = match.captured(1).toStdString();
      EXPECT_TRUE(others.contains(match.captured(1)) || english.contains(key) ||
                  aliases.contains(key))
          << key << " in " << page.fileName().toStdString();
      ++found;
    }
  }
  EXPECT_GT(found, 100);
}

INSTANTIATE_TEST_SUITE_P(Languages, Texts,
                         testing::Values("ar", "bn", "en", "es", "fr", "hi", "ru"),
                         [](const auto& info) { return info.param; });

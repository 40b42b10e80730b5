// Markup in a text fetches addresses and files, so no screen shows any by accident: what is not
// told to be plain text looks for markup by itself.
#include "screens.h"

using namespace Qt::StringLiterals;

namespace {

// They make their markup themselves, from escaped texts.
const QSet<QString> richTexts{u"pages/chat/MessageBody.qml"_s,
                              u"room/panels/MeetingInfoPanel.qml"_s};

// The lines of items that may show markup.
QList<int> textsWithMarkup(const QString& qml) {
  static const QRegularExpression item(
      uR"re(^\s*(?:[\w.]+: |component \w+: )?(?:\w+\.)?(?:Text|TextEdit|TextArea|Label) \{)re"_s);
  static const QRegularExpression format(uR"re(\btextFormat: (?!Text(?:Edit)?\.PlainText\b))re"_s);
  const QStringList lines = qml.split(u'\n');
  QList<int> found;
  for (int i = 0; i < lines.size(); ++i) {
    if (format.match(lines[i]).hasMatch()) found += i + 1;
    if (!item.match(lines[i]).hasMatch()) continue;
    // Its own properties, not those of what it holds.
    int depth = 0;
    bool plain = false;
    for (int j = i; j < lines.size(); ++j) {
      plain = plain || lines[j].contains(u"{ textFormat: "_s) ||
              (depth == 1 && lines[j].contains(u"textFormat: "_s));
      depth += static_cast<int>(lines[j].count(u'{') - lines[j].count(u'}'));
      if (depth <= 0) break;
    }
    if (!plain) found += i + 1;
  }
  return found;
}

}  // namespace

TEST(PlainText, IsMissedWhereItIsMissing) {
  EXPECT_EQ(textsWithMarkup(u"Text {\n  text: name\n}"_s), QList{1});
  EXPECT_EQ(
      textsWithMarkup(u"contentItem: Text {\n  Text {\n    textFormat: Text.PlainText\n  }\n}"_s),
      QList{1});
  EXPECT_EQ(textsWithMarkup(u"AppText {\n  textFormat: Text.StyledText\n}"_s), QList{2});
  EXPECT_EQ(textsWithMarkup(u"T.TextArea {\n  text: { a }\n  textFormat: TextEdit.PlainText\n}"_s),
            QList<int>());
}

TEST(PlainText, IsAllThatScreensShow) {
  for (const auto& [name, qml] : screens().asKeyValueRange()) {
    const auto found = textsWithMarkup(qml);
    EXPECT_EQ(!found.isEmpty(), richTexts.contains(name))
        << name.toStdString() << ":" << found.value(0)
        << " may show markup; take AppText, or say textFormat: Text.PlainText";
  }
}

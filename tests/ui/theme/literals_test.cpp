#include <QColor>

#include "screens.h"

using namespace Qt::StringLiterals;

namespace {

// Colours that are content and not part of the look.
const QSet<QString> exceptions{
    u"meeting_share/ShareDialog.qml"_s,      // scanners need white around a code
    u"pages/whiteboard/ColorChoice.qml"_s};  // pens

bool isColor(const QString& text) {
  static const QRegularExpression number(u"^#[0-9A-Fa-f]{3,8}$"_s);
  static const QStringList names = QColor::colorNames();
  return text != u"transparent" && (number.match(text).hasMatch() || names.contains(text));
}

QStringList colorsIn(const QString& line) {
  static const QRegularExpression literal(uR"re("([^"]*)"|\bQt\.(?:rgba|hsla|hsva)\()re"_s);
  QStringList found;
  for (const auto& match : literal.globalMatch(line))
    if (!match.hasCaptured(1) || isColor(match.captured(1))) found += match.captured();
  return found;
}

}  // namespace

TEST(LiteralColours, AreFoundInEveryForm) {
  EXPECT_EQ(colorsIn(uR"(color: on ? "#0F0" : "#80FF0000" )"_s).size(), 2);
  EXPECT_EQ(colorsIn(uR"(border.color: "white" )"_s).size(), 1);
  EXPECT_EQ(colorsIn(u"color: Qt.rgba(0, 0, 0, 0.5)"_s).size(), 1);
  EXPECT_EQ(colorsIn(uR"(color: "transparent"; text: "# " + Qt.alpha(Theme.text, 0.5))"_s).size(),
            0);
}

TEST(LiteralColours, AreInTheThemeAndInNoScreen) {
  for (const auto& [name, qml] : screens().asKeyValueRange()) {
    if (exceptions.contains(name)) continue;
    const QStringList lines = qml.split(u'\n');
    for (int i = 0; i < lines.size(); ++i)
      for (const auto& color : colorsIn(lines[i]))
        ADD_FAILURE() << name.toStdString() << ":" << i + 1 << " has the colour "
                      << color.toStdString() << "; give it a name in src/ui/theme/theme.h";
  }
}

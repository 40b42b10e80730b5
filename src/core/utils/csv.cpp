#include "core/utils/csv.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace core {
namespace {

// Where a cell ends depends on the language of the program that opens it.
bool endsCell(QChar c) { return u",;\t\r\n"_s.contains(c); }

// A single minus is how many write "none".
bool isNumberAt(const QString& csv, qsizetype start) {
  static const QRegularExpression number(u"[-+]([0-9]+(\\.[0-9]+)?)?(?=[\",;\\t\\r\\n]|$)"_s);
  return number
      .match(csv, start, QRegularExpression::NormalMatch,
             QRegularExpression::AnchorAtOffsetMatchOption)
      .hasMatch();
}

}  // namespace

QString withoutFormulas(const QString& csv) {
  QString result;
  result.reserve(csv.size());
  bool quoted = false, atStart = true;
  for (qsizetype i = 0; i < csv.size(); ++i) {
    const QChar c = csv[i];
    const bool opens = atStart && !quoted && (c == u'"' || c == QChar::ByteOrderMark);
    if (atStart && !opens) {
      const bool runs = u"=+-@"_s.contains(c) || (quoted && u"\t\r"_s.contains(c));
      if (runs && !isNumberAt(csv, i)) result += u'\'';
    }
    result += c;
    if (c == u'"') quoted = !quoted;
    atStart = opens || (!quoted && endsCell(c));
  }
  return result;
}

}  // namespace core

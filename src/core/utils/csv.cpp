#include "core/utils/csv.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace core {
namespace {

// Where a cell ends depends on the language of the program that opens it. One that splits at other
// signs than commas takes a quote behind a comma for a letter, and splits between quotes, too.
bool endsCell(QChar c, bool quoted) { return (quoted ? u";\t\r\n"_s : u",;\t\r\n"_s).contains(c); }

// A single minus is how many write "none".
bool isNumberAt(const QString& csv, qsizetype start) {
  static const QRegularExpression number(u"[-+]([0-9]+(\\.[0-9]+)?)?(?=[\",;\\t\\r\\n]|$)"_s);
  return number
      .match(csv, start, QRegularExpression::NormalMatch,
             QRegularExpression::AnchorAtOffsetMatchOption)
      .hasMatch();
}

}  // namespace

QString forSpreadsheets(const QString& csv) {
  QString result;
  result.reserve(csv.size() + 1);
  if (!csv.startsWith(QChar::ByteOrderMark)) result += QChar::ByteOrderMark;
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
    atStart = opens || endsCell(c, quoted);
  }
  return result;
}

}  // namespace core

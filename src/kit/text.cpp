#include "kit/text.h"

#include <algorithm>

#include <QTextBoundaryFinder>

using namespace Qt::StringLiterals;

namespace kit {
namespace {

constexpr QChar endOfIsolate = u'\u2069';

}  // namespace

QString shortened(const QString& text, int longest) {
  if (text.size() <= longest) return text;
  QTextBoundaryFinder finder(QTextBoundaryFinder::Grapheme, text);
  for (int i = 0; i < longest; ++i)
    if (finder.toNextBoundary() < 0) return text;
  if (finder.position() >= text.size()) return text;
  return text.first(finder.position()).trimmed() + u'…';
}

QString withoutTurns(QString text) {
  const auto overrides = [](QChar c) { return c >= QChar(0x202A) && c <= QChar(0x202E); };
  const auto isolates = [](QChar c) { return c >= QChar(0x2066) && c <= QChar(0x2069); };
  if (std::ranges::none_of(text, [&](QChar c) { return overrides(c) || isolates(c); })) return text;
  int open = 0;
  text.removeIf([&](QChar c) {
    if (!isolates(c)) return overrides(c);
    const bool endsNothing = c == endOfIsolate && open == 0;
    if (!endsNothing) open += c == endOfIsolate ? -1 : 1;
    return endsNothing;
  });
  return text + QString(open, endOfIsolate);
}

QString usualDigits(QString text) {
  for (QChar& c : text)
    if (c.isDigit()) c = QChar(u'0' + c.digitValue());
  return text;
}

QString plainLine(const QString& text, int longest) {
  // Far more than is shown need not be looked at.
  QString line = text.left(qsizetype(longest) * 16);
  line.removeIf([](QChar c) {
    const auto code = c.unicode();
    const bool turns =
        code == 0x061C || code == 0x200E || code == 0x200F || code == 0x2066 || code == 0x2067;
    return turns || (c.category() == QChar::Other_Control && !c.isSpace());
  });
  return withoutTurns(shortened(line.simplified(), longest));
}

QString durationText(std::chrono::seconds duration, QStringView zero) {
  const auto part = [](std::int64_t value) { return u"%1"_s.arg(value, 2, 10, QChar(u'0')); };
  const auto all = duration.count();
  const QString text = part(all / 3600) + u':' + part(all / 60 % 60) + u':' + part(all % 60);
  qsizetype start = 0;
  while (text.size() - start > zero.size() && (text[start] == u'0' || text[start] == u':')) ++start;
  return text.sliced(start);
}

}  // namespace kit

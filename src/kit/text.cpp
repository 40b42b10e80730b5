#include "kit/text.h"

#include <QTextBoundaryFinder>

using namespace Qt::StringLiterals;

namespace kit {

QString shortened(const QString& text, int longest) {
  if (text.size() <= longest) return text;
  QTextBoundaryFinder finder(QTextBoundaryFinder::Grapheme, text);
  for (int i = 0; i < longest; ++i)
    if (finder.toNextBoundary() < 0) return text;
  if (finder.position() >= text.size()) return text;
  return text.first(finder.position()).trimmed() + u'…';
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

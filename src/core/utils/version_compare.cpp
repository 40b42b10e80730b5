/*
 * Compares versions number by number, so "1.10.2+45" is read as 1, 10, 2 and comes after "1.9".
 */
#include "core/utils/version_compare.h"

#include <QStringList>

namespace core {
namespace {

QList<qlonglong> segments(const QString& version) {
  QString text = version.trimmed();
  for (const auto mark : {u'+', u'-'})
    if (const auto at = text.indexOf(mark); at > 0) text.truncate(at);
  QList<qlonglong> numbers;
  if (text.isEmpty()) return numbers;
  // A part that is no number counts as 0.
  for (const auto& part : text.split(u'.')) numbers += part.trimmed().toLongLong();
  return numbers;
}

}  // namespace

int versionCompare(const QString& a, const QString& b) {
  const auto left = segments(a);
  const auto right = segments(b);
  // value() gives 0 past the end of the shorter list.
  for (qsizetype i = 0; i < std::max(left.size(), right.size()); ++i)
    if (left.value(i) != right.value(i)) return left.value(i) < right.value(i) ? -1 : 1;
  return 0;
}

bool isOlderThan(const QString& current, const QString& target) {
  // Without this check a blank version would compare as 0 and be older than "1.0".
  return !segments(current).isEmpty() && !segments(target).isEmpty() &&
         versionCompare(current, target) < 0;
}

}  // namespace core

#include "core/utils/file_names.h"

using namespace Qt::StringLiterals;

namespace core {

QString plainFileName(QString title, const QString& otherwise) {
  const auto isPlain = [](QChar c) {
    return c.isLetterOrNumber() || c.isMark() || u"-_. "_s.contains(c);
  };
  for (QChar& c : title)
    if (!isPlain(c)) c = u'_';
  title = title.trimmed();
  return title.isEmpty() ? otherwise : title;
}

}  // namespace core

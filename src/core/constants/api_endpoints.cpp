#include "core/constants/api_endpoints.h"

#include "kit/uri.h"

namespace core {

QString fillPath(const char* pattern, const QStringList& ids) {
  QString path;
  auto id = ids.begin();
  for (const auto part : QLatin1StringView(pattern).tokenize(u'/', Qt::SkipEmptyParts))
    path += u'/' + (part.startsWith(u'{') ? kit::encodeSegment(*id++) : QString(part));
  return path;
}

}  // namespace core

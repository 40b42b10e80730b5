#include "data/models/names.h"

namespace data {

QString firstLetter(QStringView text) {
  const bool pair = text.size() > 1 && text[0].isHighSurrogate() && text[1].isLowSurrogate();
  return text.first(std::min<qsizetype>(pair ? 2 : 1, text.size())).toString().toUpper();
}

}  // namespace data

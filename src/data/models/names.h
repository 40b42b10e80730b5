// Pieces of people's names.
#pragma once

#include <QString>

namespace data {

// The first character in upper case, whole even when it takes two code units; empty for no text.
QString firstLetter(QStringView text);

// Where nobody has written a name, some services have an empty one.
inline bool isBlank(QStringView name) { return name.trimmed().isEmpty(); }

}  // namespace data

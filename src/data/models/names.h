// Pieces of people's names.
#pragma once

#include <QString>

namespace data {

// The first character in upper case, whole even when it takes two code units; empty for no text.
QString firstLetter(QStringView text);

}  // namespace data

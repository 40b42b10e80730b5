// Versions such as "1.10.2+45": numbers between dots; what follows "+" or "-" does not count.
#pragma once

#include <QString>

namespace core {

// -1, 0 or 1. Missing numbers are 0: "1.2" is "1.2.0".
int versionCompare(const QString& a, const QString& b);

// False when there is nothing to compare with.
bool isOlderThan(const QString& current, const QString& target);

}  // namespace core

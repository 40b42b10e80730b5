#pragma once

#include <QRegularExpression>

namespace core {

// Blanks around the address do not count.
inline bool isValidEmail(const QString& text) {
  static const QRegularExpression pattern(QStringLiteral(
      R"(\A[A-Za-z0-9!#$%&'*+/=?^_`{|}~-]+(?:\.[A-Za-z0-9!#$%&'*+/=?^_`{|}~-]+)*)"
      R"(@(?:[A-Za-z0-9](?:[A-Za-z0-9-]*[A-Za-z0-9])?\.)+[A-Za-z]{2,}\z)"));
  const QString address = text.trimmed();
  return address.size() <= 254 && pattern.match(address).hasMatch();
}

}  // namespace core

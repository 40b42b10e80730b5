/*
 * Derives fractions and UUIDs from the virtual bytes(), so a fixed byte sequence makes both
 * repeatable.
 */
#include "kit/random.h"

#include <cstring>

#include <QRandomGenerator>
#include <QUuid>

namespace kit {

double Random::fraction() {
  const auto raw = bytes(8);
  quint64 bits = 0;
  std::memcpy(&bits, raw.constData(), sizeof bits);
  // The upper 53 bits fit a double exactly, so the largest result is 1 - 2^-53 and rounding cannot
  // reach 1.
  return static_cast<double>(bits >> 11) * 0x1.0p-53;
}

QString Random::uuid() {
  auto raw = bytes(16);
  // Sets the version digit to 4 here and the variant bits to binary 10 below; the other 122 bits
  // stay random.
  raw[6] = static_cast<char>((raw[6] & 0x0f) | 0x40);
  raw[8] = static_cast<char>((raw[8] & 0x3f) | 0x80);
  return QUuid::fromRfc4122(raw).toString(QUuid::WithoutBraces);
}

QByteArray SystemRandom::bytes(qsizetype count) {
  QByteArray raw(count, Qt::Uninitialized);
  auto* generator = QRandomGenerator::system();
  for (auto& byte : raw) byte = static_cast<char>(generator->generate());
  return raw;
}

}  // namespace kit

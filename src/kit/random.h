// Randomness that tests can replace by a fixed sequence.
#pragma once

#include <QByteArray>
#include <QString>

namespace kit {

class Random {
 public:
  virtual ~Random() = default;
  // Unpredictable bytes, good enough for secrets.
  virtual QByteArray bytes(qsizetype count) = 0;

  // In [0, 1).
  double fraction();
  // A version-4 UUID, lower case with hyphens.
  QString uuid();
};

class SystemRandom final : public Random {
 public:
  QByteArray bytes(qsizetype count) override;
};

}  // namespace kit

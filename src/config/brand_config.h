// The brand that the program wears: its name, logo and colours.
#pragma once

#include <cstdint>
#include <optional>
#include <utility>

#include <QList>
#include <QString>

namespace config {

using Argb = std::uint32_t;

// A gradient between two points of the painted box, whose sides are at -1 and 1.
struct Gradient {
  std::pair<double, double> begin;
  std::pair<double, double> end;
  QList<Argb> colors;
  friend bool operator==(const Gradient&, const Gradient&) = default;
};

struct BrandConfig {
  QString id;
  QString appName;
  QString appNameUpper;
  QString logoAsset;
  Argb primary = 0;
  Argb primaryLight = 0;
  Argb primaryDark = 0;
  std::optional<Argb> accent;
  QList<Argb> gradientColors;
  QString privacyPolicyUrl;

  // The row of the build's brand.
  static const BrandConfig& current();
  // The row of a key; the first one for a key that has none.
  static const BrandConfig& of(const QString& id);

  Gradient primaryGradient() const;
};

}  // namespace config

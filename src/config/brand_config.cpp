#include "config/brand_config.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace config {
namespace {

const QList<BrandConfig>& table() {
  static const QString logo = u"assets/brand/logomark.svg"_s;
  static const QString privacyPolicy = QStringLiteral(PRIVACY_POLICY_URL);
  static const QList<BrandConfig> rows{
      {u"velk"_s,
       u"Palvora"_s,
       u"PALVORA"_s,
       logo,
       0xFF0080FF,
       0xFF4DA6FF,
       0xFF0066CC,
       0xFFFF6B00,
       {0xFF0090FC, 0xFF0080FF},
       privacyPolicy},
      {u"orlen"_s,
       u"Orlen Meet"_s,
       u"ORLEN MEET"_s,
       logo,
       0xFF0E9F6E,
       0xFF3FC79A,
       0xFF067A52,
       std::nullopt,
       {0xFF0E9F6E, 0xFF067A52},
       privacyPolicy},
  };
  return rows;
}

}  // namespace

const BrandConfig& BrandConfig::current() { return of(QStringLiteral(BRAND)); }

const BrandConfig& BrandConfig::of(const QString& id) {
  const auto& rows = table();
  const auto row =
      std::find_if(rows.begin(), rows.end(), [&](const auto& r) { return r.id == id; });
  return row == rows.end() ? rows.front() : *row;
}

Gradient BrandConfig::primaryGradient() const {
  return {{-0.114, -1.0}, {0.114, 1.0}, gradientColors};
}

}  // namespace config

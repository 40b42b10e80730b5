// Plans, their limits, and what of them is in use.
#pragma once

#include <optional>

#include "data/wire_value.h"

namespace data {

// Entries in the service's order, found by their key.
template <typename T>
using KeyedList = QList<std::pair<QString, T>>;

template <typename T>
std::optional<T> valueOf(const KeyedList<T>& list, const QString& key) {
  for (const auto& [name, value] : list)
    if (name == key) return value;
  return std::nullopt;
}

// How far a plan offers a feature.
enum class FeatureGrant { allowed, limited, denied };

// A plan that can be bought. Money is in hundredths of the currency's unit.
struct Plan {
  QString code;
  QString name;
  std::optional<QString> description;
  std::int64_t tierRank = 0;
  bool recommended = false;
  std::optional<std::int64_t> priceCents;        // a month
  std::optional<std::int64_t> priceCentsAnnual;  // a year
  std::optional<QString> currency;
  std::optional<QString> billingPeriod;
  KeyedList<std::int64_t> limits;
  KeyedList<FeatureGrant> features;

  static Plan fromJson(const kit::Json& json);

  std::optional<std::int64_t> limit(const QString& metric) const { return valueOf(limits, metric); }
  FeatureGrant grant(const QString& feature) const {
    return valueOf(features, feature).value_or(FeatureGrant::denied);
  }

  friend bool operator==(const Plan&, const Plan&) = default;
};

// The organisation's plan with its limits and its usage.
struct MySubscription {
  QString packageCode;
  QString planName;
  std::optional<QString> description;
  std::optional<std::int64_t> priceCents;
  std::optional<QString> currency;
  std::optional<QString> billingPeriod;
  std::optional<QString> status;
  std::optional<kit::Instant> startsAt;
  std::optional<kit::Instant> endsAt;
  KeyedList<std::int64_t> limits;
  KeyedList<std::int64_t> usage;

  static MySubscription fromJson(const kit::Json& json);

  std::optional<std::int64_t> limit(const QString& metric) const { return valueOf(limits, metric); }
  std::optional<std::int64_t> used(const QString& metric) const { return valueOf(usage, metric); }
  bool isActive() const { return !status || *status == "ACTIVE"; }

  friend bool operator==(const MySubscription&, const MySubscription&) = default;
};

}  // namespace data

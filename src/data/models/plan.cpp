#include "data/models/plan.h"

#include "data/record.h"

namespace data {
namespace {

// Members whose value is no number are skipped.
KeyedList<std::int64_t> readAmounts(const kit::Json* value) {
  KeyedList<std::int64_t> amounts;
  if (!value || !value->is_object()) return amounts;
  for (const auto& [key, amount] : value->items())
    if (const auto number = wholeNumber(amount)) amounts += {QString::fromStdString(key), *number};
  return amounts;
}

// A limit may come with its origins: {"base": 100, "effective": 300}.
KeyedList<std::int64_t> readLimits(const kit::Json* value) {
  if (!value || !value->is_object()) return {};
  kit::Json effective = kit::Json::object();
  for (const auto& [key, limit] : value->items())
    effective[key] = limit.is_object() ? limit.value("effective", kit::Json()) : limit;
  return readAmounts(&effective);
}

KeyedList<FeatureGrant> readFeatures(const kit::Json* value) {
  KeyedList<FeatureGrant> features;
  if (!value || !value->is_object()) return features;
  for (const auto& [key, grant] : value->items()) {
    QString word;
    if (!grant.is_null()) readValue(key, grant, word);
    word = word.toUpper();
    features += {QString::fromStdString(key), word == "FULL"      ? FeatureGrant::allowed
                                              : word == "LIMITED" ? FeatureGrant::limited
                                                                  : FeatureGrant::denied};
  }
  return features;
}

constexpr Field<Plan> planFields[] = {
    field<&Plan::code>,
    field<&Plan::name>,
    field<&Plan::description>,
    field<&Plan::tierRank>,
    lenient<&Plan::recommended>,
    field<&Plan::priceCents>,
    field<&Plan::priceCentsAnnual>,
    field<&Plan::currency>,
    field<&Plan::billingPeriod>,
    readBy<&Plan::limits, readAmounts>,
    readBy<&Plan::features, readFeatures>,
};

using My = MySubscription;
constexpr Field<My> mySubscriptionFields[] = {
    field<&My::packageCode>,
    field<&My::planName>,
    field<&My::description>,
    field<&My::priceCents>,
    field<&My::currency>,
    field<&My::billingPeriod>,
    field<&My::status>,
    lenient<&My::startsAt>,
    lenient<&My::endsAt>,
    readBy<&My::limits, readLimits>,
    readBy<&My::usage, readAmounts>,
};

}  // namespace

Plan Plan::fromJson(const kit::Json& json) { return readRecord(json, planFields); }

MySubscription MySubscription::fromJson(const kit::Json& json) {
  return readRecord(json, mySubscriptionFields);
}

}  // namespace data

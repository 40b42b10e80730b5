#include "providers/account/plan_limits.h"

#include <algorithm>

#include <QSet>

#include "core/network/api_client.h"
#include "data/failure.h"
#include "providers/account/auth_notifier.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

// Of all that the program asks a plan for.
bool saysAnything(const PlanLimits& plan) {
  static const QSet<QString> asked{
      u"feature.cloud_recording"_s,    u"feature.local_recording"_s,
      u"feature.virtual_background"_s, u"feature.dial_in"_s,
      u"feature.waiting_room"_s,       u"meeting.cohosts.max"_s,
      u"meeting.participants.max"_s,   u"meeting.duration.minutes.max"_s};
  const auto isAsked = [](const auto& entry) { return asked.contains(entry.first); };
  return std::ranges::any_of(plan.features, isAsked) || std::ranges::any_of(plan.limits, isAsked);
}

kit::Task<PlanLimits> loadLimits(kit::Ref ref) {
  const auto account = ref.watch(accountIdProvider);
  if (account.isEmpty()) throw data::Failure(u"Nobody is signed in"_s);
  const auto client = ref.read(core::apiClientProvider);
  const auto reply = co_await client->get(u"/entitlements"_s);
  const kit::Json* entitlements = &reply.data;
  for (const auto* wrapper : {"data", "entitlements"})
    if (const auto* inner = kit::member(*entitlements, wrapper)) entitlements = inner;
  auto limits = PlanLimits::fromJson(*entitlements);
  if (!saysAnything(limits)) throw data::Failure(u"The plan's limits cannot be read"_s);
  limits.account = account;
  co_return limits;
}

// Until the plan of a new account is there, the value still holds that of the one before.
std::optional<PlanLimits> limitsInForce(const kit::Ref& ref) {
  auto limits = ref.watch(planLimitsProvider).data();
  if (limits && limits->account != ref.watch(accountIdProvider)) limits.reset();
  return limits;
}

kit::Provider<bool> allows(const char* name, const char* feature) {
  return {name, [feature = QString::fromLatin1(feature)](kit::Ref ref) {
            const auto limits = limitsInForce(ref);
            if (!limits) return true;
            const auto grant = data::valueOf(limits->features, feature);
            return grant.value_or(data::FeatureGrant::denied) != data::FeatureGrant::denied;
          }};
}

// Offered unless the plan says no.
kit::Provider<bool> keeps(const char* name, const char* feature) {
  return {name, [feature = QString::fromLatin1(feature)](kit::Ref ref) {
            const auto limits = limitsInForce(ref);
            return !limits ||
                   data::valueOf(limits->features, feature) != data::FeatureGrant::denied;
          }};
}

}  // namespace

PlanLimits PlanLimits::fromJson(const kit::Json& entitlements) {
  // A plan has limits and features apart, otherwise both come in one list.
  const auto partOf = [&](const char* name) -> const kit::Json& {
    const auto* own = kit::member(entitlements, name);
    return own ? *own : entitlements;
  };
  kit::Json features = kit::Json::object();
  for (const auto& [key, value] : partOf("features").items()) {
    if (value.is_number() || value.is_structured()) continue;
    const std::string name = key.starts_with("feature.") ? key : "feature." + key;
    features[name] = value.is_boolean() ? kit::Json(value.get<bool>() ? "FULL" : "NONE") : value;
  }
  return {{},
          data::MySubscription::fromJson({{"limits", partOf("limits")}}).limits,
          data::Plan::fromJson({{"features", features}}).features};
}

const kit::AsyncProvider<PlanLimits> planLimitsProvider{"planLimits", loadLimits};

const kit::Provider<bool> canRecordProvider = allows("canRecord", "feature.cloud_recording");
const kit::Provider<bool> planAllowsLocalRecordingProvider =
    allows("planAllowsLocalRecording", "feature.local_recording");
const kit::Provider<bool> planAllowsCoHostProvider{
    "planAllowsCoHost", [](kit::Ref ref) {
      const auto limits = limitsInForce(ref);
      return !limits || data::valueOf(limits->limits, u"meeting.cohosts.max"_s) != 0;
    }};
const kit::Provider<bool> planAllowsVirtualBackgroundProvider =
    keeps("planAllowsVirtualBackground", "feature.virtual_background");
const kit::Provider<bool> planAllowsDialInProvider = keeps("planAllowsDialIn", "feature.dial_in");
const kit::Provider<bool> waitingRoomUiEnabledProvider =
    keeps("waitingRoomUiEnabled", "feature.waiting_room");

}  // namespace providers

#include "providers/account/plan_limits.h"

#include "core/network/api_client.h"
#include "data/failure.h"
#include "providers/account/auth_notifier.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

kit::Task<PlanLimits> loadLimits(kit::Ref ref) {
  const auto account = ref.watch(accountIdProvider);
  if (account.isEmpty()) throw data::Failure(u"Nobody is signed in"_s);
  const auto client = ref.read(core::apiClientProvider);
  const auto reply = co_await client->get(u"/entitlements"_s);
  const auto* entitlements = kit::member(reply.data, "entitlements");
  auto limits = PlanLimits::fromJson(entitlements ? *entitlements : reply.data);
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
  if (!entitlements.is_object()) return {};
  // Both kinds come in one list; a plan tells them apart by their members.
  kit::Json amounts = kit::Json::object(), grants = kit::Json::object();
  for (const auto& [key, value] : entitlements.items())
    (value.is_string() ? grants : amounts)[key] = value;
  const auto plan = data::Plan::fromJson({{"limits", amounts}, {"features", grants}});
  return {{}, plan.limits, plan.features};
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
const kit::Provider<bool> planKeepsSavedBackgroundProvider =
    allows("planKeepsSavedBackground", "feature.virtual_background");
const kit::Provider<bool> planAllowsVirtualBackgroundProvider =
    keeps("planAllowsVirtualBackground", "feature.virtual_background");
const kit::Provider<bool> planAllowsDialInProvider = keeps("planAllowsDialIn", "feature.dial_in");
const kit::Provider<bool> waitingRoomUiEnabledProvider =
    keeps("waitingRoomUiEnabled", "feature.waiting_room");

}  // namespace providers

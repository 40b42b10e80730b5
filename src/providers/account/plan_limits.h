// What the signed-in user's plan allows. While that is not known, and when it cannot be loaded,
// everything is offered: the service has the last word.
#pragma once

#include "data/models/plan.h"
#include "kit/state/async_provider.h"

namespace providers {

struct PlanLimits {
  QString account;  // whose they are
  data::KeyedList<std::int64_t> limits;
  data::KeyedList<data::FeatureGrant> features;

  static PlanLimits fromJson(const kit::Json& entitlements);
  friend bool operator==(const PlanLimits&, const PlanLimits&) = default;
};

extern const kit::AsyncProvider<PlanLimits> planLimitsProvider;

extern const kit::Provider<bool> canRecordProvider;  // in the cloud
extern const kit::Provider<bool> planAllowsLocalRecordingProvider;
extern const kit::Provider<bool> planAllowsCoHostProvider;
extern const kit::Provider<bool> planAllowsVirtualBackgroundProvider;
extern const kit::Provider<bool> planAllowsDialInProvider;
extern const kit::Provider<bool> waitingRoomUiEnabledProvider;

}  // namespace providers

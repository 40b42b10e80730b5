// The plans there are, the one in use, and what is paid for it.
#pragma once

#include "data/models/billing.h"
#include "data/models/plan.h"
#include "kit/state/async_provider.h"

namespace providers {

extern const kit::AsyncProvider<QList<data::Plan>> planCatalogueProvider;
extern const kit::AsyncProvider<data::MySubscription> mySubscriptionProvider;
extern const kit::AsyncProvider<data::BillingSubscription> billingSubscriptionProvider;

// To call after a purchase or a change, also when the page that made it has gone: asks again for
// all that may be another now, and for what the plan allows.
extern const kit::Provider<std::function<void()>> planChangedProvider;

}  // namespace providers

#include "providers/plans/plans.h"

#include "data/repositories/billing_repository.h"
#include "providers/account/plan_limits.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

kit::Task<QList<data::Plan>> loadCatalogue(kit::Ref ref) {
  return data::reading(
      ref.read(core::apiClientProvider)->get(u"/plans"_s),
      [](const kit::Json& reply) { return data::payloadList<data::Plan>(reply, "plans"); });
}

kit::Task<data::MySubscription> loadMine(kit::Ref ref) {
  return data::reading(
      ref.read(core::apiClientProvider)->get(u"/plans/me"_s),
      [](const kit::Json& reply) { return data::MySubscription::fromJson(data::objectIn(reply)); });
}

kit::Task<data::BillingSubscription> loadPaid(kit::Ref ref) {
  return ref.read(data::billingRepositoryProvider)->subscription();
}

}  // namespace

const kit::AsyncProvider<QList<data::Plan>> planCatalogueProvider{"planCatalogue", loadCatalogue,
                                                                  kit::Keep::whileUsed};
const kit::AsyncProvider<data::MySubscription> mySubscriptionProvider{"mySubscription", loadMine,
                                                                      kit::Keep::whileUsed};
const kit::AsyncProvider<data::BillingSubscription> billingSubscriptionProvider{
    "billingSubscription", loadPaid, kit::Keep::whileUsed};

const kit::Provider<std::function<void()>> planChangedProvider{
    "planChanged", [](kit::Ref ref) -> std::function<void()> {
      return [ref] {
        if (!ref.alive()) return;
        ref.invalidate(mySubscriptionProvider);
        ref.invalidate(billingSubscriptionProvider);
        ref.invalidate(planLimitsProvider);
      };
    }};

}  // namespace providers

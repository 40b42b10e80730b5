/*
 * Shows the paid subscription as texts and sends changes of it to the billing service. The getters
 * read the providers afresh through paid(), so the models keep no copy that could go stale. Each
 * change, from either model, is handed to submit() as a changePlan() task, which awaits the call
 * and then reports through planChangedProvider that the plan may differ.
 */
#include "subscription_model.h"

#include "core/utils/server_time.h"
#include "kit/state/basics.h"
#include "kit/text.h"
#include "l10n/localization.h"
#include "plan_texts.h"
#include "providers/plans/plans.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

// Also after a refusal: what is shown may be out of date then.
kit::Task<> changePlan(std::function<void()> changed, kit::Task<kit::Json> call) {
  // The error is kept aside so that changed() runs on both paths, and is thrown again afterwards
  // for the caller to show.
  std::exception_ptr error;
  try {
    co_await billed(std::move(call));
  } catch (...) {
    error = std::current_exception();
  }
  changed();
  if (error) std::rethrow_exception(error);
}

}  // namespace

void SubscriptionModel::start() {
  need(providers::billingSubscriptionProvider);
  need(providers::planCatalogueProvider);
}

// Without loaded data this is a default subscription, so callers need no test of their own and
// fall back on its empty fields.
data::BillingSubscription SubscriptionModel::paid() const {
  return container()
      .read(providers::billingSubscriptionProvider)
      .data()
      .value_or(data::BillingSubscription());
}

bool SubscriptionModel::running() const {
  const auto subscription = paid();
  // Measured against the server's time, not the device's own clock. A period that ends exactly now
  // no longer counts as running.
  const auto now = core::serverNow(*container().read(kit::clockProvider));
  return subscription.packageCode && subscription.periodEndsAt &&
         subscription.periodEndsAt->isAfter(now);
}

QString SubscriptionModel::planName() const {
  const auto plans = container().read(providers::planCatalogueProvider).data();
  return planNameText(plans.value_or(QList<data::Plan>()), paid().packageCode.value_or(QString()));
}

QString SubscriptionModel::hostsLine() const {
  const auto texts = l10n::texts();
  return paid().cycle == data::BillingCycle::annual ? texts.manage_hostsLineYearly(hosts())
                                                    : texts.manage_hostsLineMonthly(hosts());
}

QString SubscriptionModel::periodEnd() const { return planDayText(paid().periodEndsAt); }

QString SubscriptionModel::ending() const {
  return paid().cancelAtPeriodEnd ? l10n::texts().manage_endsOn(periodEnd()) : QString();
}

QString SubscriptionModel::reducing() const {
  const auto subscription = paid();
  if (!subscription.pendingSeats) return {};
  // Without a date of its own, the reduction is shown as taking effect at the end of the paid
  // period.
  const auto from = subscription.pendingSeatsEffectiveAt;
  return l10n::texts().manage_reducingTo(int(*subscription.pendingSeats),
                                         planDayText(from ? from : subscription.periodEndsAt));
}

void SubscriptionModel::resume() {
  change([](data::BillingRepository& billing) { return billing.resume(); });
}

void SubscriptionModel::withdraw() {
  change([](data::BillingRepository& billing) { return billing.withdrawSeatReduction(); });
}

// Call is a plain function pointer, so the lambdas given by resume() and withdraw() cannot capture
// anything; the repository reaches them as their argument.
void SubscriptionModel::change(Call call) {
  // A second press while a change is under way is dropped, before reopen() can touch the form's
  // state.
  if (busy()) return;
  reopen();
  submit({}, [this, call] {
    return changePlan(container().read(providers::planChangedProvider),
                      call(*container().read(data::billingRepositoryProvider)));
  });
}

void LessPlanModel::reduceTo(int hosts) {
  submit({}, [this, hosts] {
    const auto billing = container().read(data::billingRepositoryProvider);
    return changePlan(container().read(providers::planChangedProvider),
                      billing->scheduleSeatReduction(hosts));
  });
}

void LessPlanModel::unsubscribe() {
  submit({}, [this] {
    const auto billing = container().read(data::billingRepositoryProvider);
    return changePlan(container().read(providers::planChangedProvider), billing->unsubscribe());
  });
}

}  // namespace ui

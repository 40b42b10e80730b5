/*
 * Joins the plan catalogue with the subscription in use and derives from them the plan cards, the
 * comparison, the summary of the present plan, the upgrade offer and the purchase links. The
 * getters read the providers afresh at each call, so a changed() is enough to bring the page up to
 * date. catalogue(), subscription() and rankInUse() settle the missing and inactive cases once,
 * and the other methods build on them.
 */
#include "plans_model.h"

#include "kit/text.h"
#include "l10n/localization.h"
#include "plan_texts.h"
#include "providers/plans/plans.h"
#include "purchase_link.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using data::BillingCycle;
using data::Plan;

// A missing price and a price of zero both mean not for sale here, so such plans get no action, no
// part in the saving and no upgrade offer.
bool isSold(const Plan& plan) { return plan.priceCents.value_or(0) > 0; }

struct Price {
  QString amount, period;
};
// A plan without a price for the year shows that for the month.
Price priceOf(const Plan& plan, bool annual) {
  const auto texts = l10n::texts();
  if (annual && plan.priceCentsAnnual)
    return {moneyText(*plan.priceCentsAnnual, plan.currency), texts.plan_perUserYear()};
  // Only a missing price reads as custom; a price of 0 is written as money.
  if (!plan.priceCents) return {texts.plan_customPricing(), {}};
  return {moneyText(*plan.priceCents, plan.currency), texts.plan_perUserMonth()};
}

}  // namespace

void PlansModel::start() {
  // These two decide whether the page is loading, failed or ready.
  need(providers::planCatalogueProvider);
  need(providers::mySubscriptionProvider);
  // The pages do without it.
  follow(providers::billingSubscriptionProvider, [this](const auto&) { Q_EMIT changed(); });
}

// Empty until the data is there. The sorting by rank is relied on by upgrade(), which takes the
// first of what remains.
QList<Plan> PlansModel::catalogue() const {
  auto plans = container().read(providers::planCatalogueProvider).data().value_or(QList<Plan>());
  std::ranges::sort(plans, {}, &Plan::tierRank);
  return plans;
}

std::optional<data::MySubscription> PlansModel::subscription() const {
  auto mine = container().read(providers::mySubscriptionProvider).data();
  // A subscription that is inactive or names no package counts as none, so callers need only test
  // the optional.
  if (mine && (!mine->isActive() || mine->packageCode.isEmpty())) mine.reset();
  return mine;
}

std::int64_t PlansModel::rankInUse() const {
  if (const auto mine = subscription())
    for (const auto& plan : catalogue())
      if (plan.code == mine->packageCode) return plan.tierRank;
  // Without a subscription, or with a plan the catalogue does not list, the lowest number lets
  // every plan pass the rank test in plans().
  return std::numeric_limits<std::int64_t>::min();
}

void PlansModel::setAnnual(bool annual) {
  annual_ = annual;
  Q_EMIT changed();
}

QString PlansModel::saving() const {
  QList<int> savings;
  for (const auto& plan : catalogue())
    if (isSold(plan)) savings += annualSaving(plan);
  if (savings.isEmpty()) return {};
  // minmax() needs at least one element, hence the return above. Savings of 17 and 17 read as a
  // plain 17 percent, 0 and 20 as up to 20; a plan sold without a yearly price brings in the 0.
  const auto [least, most] = std::ranges::minmax(savings);
  if (most == 0) return {};
  return least == most ? l10n::texts().plan_saveAnnual(most)
                       : l10n::texts().plan_saveAnnualUpTo(most);
}

QVariantList PlansModel::plans() const {
  const auto texts = l10n::texts();
  const auto mine = subscription();
  // Taken once before the loop, since each call reads and sorts the catalogue again.
  const auto rank = rankInUse();
  QVariantList list;
  for (const auto& plan : catalogue()) {
    const auto price = priceOf(plan, annual_);
    const bool current = mine && plan.code == mine->packageCode;
    // A lower plan is none to buy while a higher one runs.
    const bool offered = isSold(plan) && !current && plan.tierRank >= rank;
    // An empty action means there is nothing to buy: the plan is in use, ranks lower or is not
    // sold. Another plan of equal rank is still offered here, whereas upgrade() asks for a higher
    // one.
    list += QVariantMap{
        {u"code"_s, plan.code},
        {u"name"_s, kit::plainLine(plan.name)},
        {u"note"_s, kit::plainLine(plan.description.value_or(QString()))},
        {u"price"_s, price.amount},
        {u"period"_s, price.period},
        {u"figures"_s, planFigures(plan.limits)},
        {u"current"_s, current},
        {u"recommended"_s, plan.recommended},
        {u"action"_s, !offered ? QString()
                      : mine   ? texts.purchase_kindUpgrade()
                               : texts.purchase_kindNew()},
    };
  }
  return list;
}

QVariantList PlansModel::comparison() const { return planComparison(catalogue()); }

QVariantMap PlansModel::mine() const {
  const auto mine = subscription();
  if (!mine) return {};
  const auto texts = l10n::texts();
  // The subscription's own name comes first, then the one in the catalogue, then the bare package
  // code.
  return {{u"name"_s, mine->planName.isEmpty() ? planNameText(catalogue(), mine->packageCode)
                                               : kit::plainLine(mine->planName)},
          {u"price"_s, mine->priceCents ? moneyText(*mine->priceCents, mine->currency)
                                        : texts.plan_customPricing()},
          {u"period"_s, mine->priceCents ? texts.plan_perUserMonth() : QString()},
          {u"validity"_s,
           mine->endsAt ? texts.plan_validTill(planDayText(mine->endsAt)) : texts.plan_noExpiry()},
          {u"figures"_s, planFigures(mine->limits)},
          {u"paid"_s, mine->priceCents.value_or(0) > 0}};
}

// The recommended one of the better plans, else the next.
QVariantMap PlansModel::upgrade() const {
  auto better = catalogue();
  // Removing keeps the order by rank. With rank 2 in use and plans 1 to 4 on sale, 3 and 4 remain;
  // 3 is taken unless only 4 is recommended.
  better.removeIf(
      [rank = rankInUse()](const Plan& plan) { return !isSold(plan) || plan.tierRank <= rank; });
  if (better.isEmpty()) return {};
  const auto recommended = std::ranges::find_if(better, &Plan::recommended);
  const auto& plan = recommended != better.end() ? *recommended : better.first();
  const auto mine = subscription();
  // Without a subscription the present limits are empty, so every limit in the reasons table that
  // the plan states becomes a reason.
  const auto reasons = upgradeReasons(mine ? mine->limits : PlanAmounts(), plan.limits);
  if (reasons.isEmpty()) return {};
  return {{u"code"_s, plan.code},
          {u"title"_s, l10n::texts().plan_whyUpgrade(kit::plainLine(plan.name))},
          {u"reasons"_s, reasons}};
}

QString PlansModel::linkTo(const QString& plan) const {
  return purchaseLink(plan, annual_ ? BillingCycle::annual : BillingCycle::monthly);
}

QString PlansModel::linkToMore(int hosts) const {
  const auto mine = subscription();
  if (!mine) return {};
  const auto paid = container().read(providers::billingSubscriptionProvider).data();
  // The seats of the billing subscription count before the host limit of the plan. With 10 seats
  // and 5 more hosts the link asks for 15, the new total; when no number is known it carries no
  // seats.
  const auto seats = paid ? paid->seats : mine->limit(u"tenant.hosts.max"_s);
  return purchaseLink(mine->packageCode,
                      paid ? paid->cycle.value_or(BillingCycle::monthly) : BillingCycle::monthly,
                      seats ? std::optional(*seats + hosts) : std::nullopt);
}

}  // namespace ui

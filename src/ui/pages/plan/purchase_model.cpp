/*
 * Turns a chosen plan, host count and cycle into a quote from the billing service, and a quote
 * into an order. Once start()'s data is there, arrived() lets choose() set the opening values, and
 * from then on a change of hosts or cycle goes through askPrice(), which waits out a short delay
 * before loadPrice() asks. The rows for the page are built from the last quote rather than from
 * the current choice. pay() goes on only while priced() holds, and checkOut() then places the
 * order, opens the gateway address and moves to the payment step.
 */
#include "purchase_model.h"

#include "data/failure.h"
#include "kit/state/basics.h"
#include "kit/text.h"
#include "l10n/localization.h"
#include "plan_texts.h"
#include "providers/app/app_update.h"
#include "providers/plans/plans.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace ui {
namespace {

using data::BillingCycle;

constexpr int mostHostsEver = 99'999;
constexpr auto hostMetric = "tenant.hosts.max"_L1;

// "15", "7.5".
QString rateText(std::int64_t basisPoints) { return QString::number(double(basisPoints) / 100); }

// Brings a price down to one month for display: 9999 cents a year give 9999 / 12 = 833.25, rounded
// to 833. A monthly price passes through unchanged. The result is not meant for totals, since
// twelve rounded parts need not add up to the yearly price.
std::int64_t monthlyPart(std::int64_t cents, BillingCycle cycle) {
  return cycle == BillingCycle::annual ? std::llround(double(cents) / 12) : cents;
}

// The `total` flag starts out false in each row; summary() sets it on its last one.
QVariantMap lineOf(const QString& label, const QString& value, const QString& note = {}) {
  return {{u"label"_s, label}, {u"value"_s, value}, {u"note"_s, note}, {u"total"_s, false}};
}

// Holds pointers to the text methods, not strings, so the wording is looked up when kindText() is
// called.
const std::pair<QLatin1StringView, Message> kinds[] = {
    {"UPGRADE"_L1, &l10n::AppLocalizations::purchase_kindUpgrade},
    {"RENEWAL"_L1, &l10n::AppLocalizations::purchase_kindRenewal},
    {"ADD_SEATS"_L1, &l10n::AppLocalizations::purchase_kindAddSeats},
};

// A kind that the table does not list, an empty one included, reads as a new purchase.
QString kindText(const QString& kind) {
  for (const auto& [name, text] : kinds)
    if (kind == name) return shown(text);
  return l10n::texts().purchase_kindNew();
}

}  // namespace

void PurchaseModel::start() {
  // Must exist before arrived() is called below, because that call can reach askPrice() through
  // choose(), and askPrice() uses it.
  asking_ = std::make_unique<kit::Debounce>(container().read(kit::clockProvider), 300ms);
  need(providers::planCatalogueProvider);
  need(providers::mySubscriptionProvider);
  arrived();
}

void PurchaseModel::arrived() {
  // The exchange comes last in the condition, so begun_ stays false until the data is there and
  // the plan is found. After that choose() does not run again, and data that arrives later leaves
  // the user's hosts and cycle alone.
  if (isReady() && known() && !std::exchange(begun_, true)) choose();
  Q_EMIT changed();
}

// --- The plan and its hosts ---

std::optional<data::Plan> PurchaseModel::chosen() const {
  for (const auto& plan :
       container().read(providers::planCatalogueProvider).data().value_or(QList<data::Plan>()))
    if (plan.code == code_) return plan;
  return std::nullopt;
}

// A negative limit counts as no limit: -1 gives nullopt, which upTo() shows as unlimited and
// mostHosts() replaces with mostHostsEver. A limit of 0 is kept as a real one.
std::optional<std::int64_t> PurchaseModel::limit() const {
  const auto plan = chosen();
  const auto limit = plan ? plan->limit(hostMetric) : std::nullopt;
  return limit && *limit >= 0 ? limit : std::nullopt;
}

// What the page begins with. Nobody can buy fewer hosts than there are.
void PurchaseModel::choose() {
  const auto mine = container().read(providers::mySubscriptionProvider).data();
  // For the plan already in use the page starts from the limit held, for another plan from the
  // hosts in use.
  const auto held = mine->packageCode == code_ ? mine->limit(hostMetric) : mine->used(hostMetric);
  bool isNumber = false;
  const int wanted = wantedSeats_.toInt(&isNumber);
  // The number from the link wins over the held one, and both are cut to the plan: 50 wanted with
  // a limit of 25 gives 25. A missing or unreadable number falls back to the held one, and to 1
  // without that.
  hosts_ = std::clamp(isNumber ? wanted : int(held.value_or(1)), 1, mostHosts());
  const bool yearly = wantedCycle_ == u"ANNUAL";
  // A yearly wish holds only if the plan has a yearly price. chosen() can be dereferenced because
  // arrived() has checked known() first.
  cycle_ = yearly && chosen()->priceCentsAnnual ? BillingCycle::annual : BillingCycle::monthly;
  askPrice();
}

QString PurchaseModel::title() const {
  const auto texts = l10n::texts();
  // Without a known plan there is no name to put in the title, so the general one stands in.
  return step_ == Review || !known() ? texts.purchase_checkoutTitle()
                                     : texts.purchase_title(planName());
}

QString PurchaseModel::planName() const {
  const auto plan = chosen();
  return plan ? kit::plainLine(plan->name) : QString();
}

QString PurchaseModel::planNote() const {
  const auto plan = chosen();
  return plan ? kit::plainLine(plan->description.value_or(QString())) : QString();
}

void PurchaseModel::setHosts(int hosts) {
  // Compares after clamping, so with a limit of 100 a step from 200 to 300 stays at 100 and asks
  // for no new price.
  const int before = std::exchange(hosts_, std::clamp(hosts, 1, mostHosts()));
  if (hosts_ != before) askPrice();
}

int PurchaseModel::mostHosts() const {
  // The lower bound of 1 keeps the range in setHosts() and choose() valid even for a limit of 0,
  // as std::clamp needs its upper bound to be no less than its lower one.
  return int(std::clamp<std::int64_t>(limit().value_or(mostHostsEver), 1, mostHostsEver));
}

QString PurchaseModel::currentHosts() const {
  const auto mine = container().read(providers::mySubscriptionProvider).data();
  return QString::number(mine ? mine->used(hostMetric).value_or(0) : 0);
}

QString PurchaseModel::upTo() const {
  const auto texts = l10n::texts();
  return limit() ? texts.purchase_upTo(int(*limit())) : texts.plan_unlimited();
}

QString PurchaseModel::hostLimit() const {
  return limit() ? l10n::texts().purchase_planLimit(int(*limit())) : QString();
}

// Offers a cycle only where the plan has a price for it, the yearly one first. Both prices are
// given per host and month so that they can be compared: 12000 cents a year appear as 1000 cents a
// month.
QVariantList PurchaseModel::cycles() const {
  const auto plan = chosen();
  if (!plan) return {};
  const auto texts = l10n::texts();
  const auto price = [&](std::int64_t cents, BillingCycle cycle) {
    return texts.purchase_perHostMonth(moneyText(monthlyPart(cents, cycle), plan->currency));
  };
  QVariantList list;
  if (plan->priceCentsAnnual) {
    const int saving = annualSaving(*plan);
    list += QVariantMap{{u"annual"_s, true},
                        {u"text"_s, texts.purchase_yearly()},
                        {u"note"_s, saving > 0 ? texts.purchase_billedAnnuallySave(saving)
                                               : texts.purchase_billedAnnually()},
                        {u"saving"_s, saving > 0 ? texts.plan_saveAnnual(saving) : QString()},
                        {u"price"_s, price(*plan->priceCentsAnnual, BillingCycle::annual)}};
  }
  if (plan->priceCents)
    list += QVariantMap{{u"annual"_s, false},
                        {u"text"_s, texts.plan_monthly()},
                        {u"note"_s, texts.purchase_billedMonthly()},
                        {u"saving"_s, QString()},
                        {u"price"_s, price(*plan->priceCents, BillingCycle::monthly)}};
  return list;
}

void PurchaseModel::setAnnual(bool annual) {
  const auto before = std::exchange(cycle_, annual ? BillingCycle::annual : BillingCycle::monthly);
  if (cycle_ != before) askPrice();
}

// --- The price ---

void PurchaseModel::askPrice() {
  // The answer to an earlier question says nothing any more.
  question_.next();
  // Set at once, not when the delay ends, so priced() is already false and pay() does nothing
  // while the old quote no longer fits the choice.
  pricing_ = true;
  Q_EMIT changed();
  asking_->call([this] { kit::spawn(loadPrice(), u"[plans] asking for a price"_s); });
}

// Takes its own token before asking, so that any later askPrice() makes this answer stale.
kit::Task<> PurchaseModel::loadPrice() {
  const auto token = question_.next();
  const auto open = life();
  std::optional<data::QuoteResult> quote;
  std::exception_ptr error;
  try {
    quote = co_await container().read(data::billingRepositoryProvider)->quote(purchase());
  } catch (...) {
    error = std::current_exception();
  }
  // A closed page must not be touched, and a stale answer must not clear pricing_, which by now
  // belongs to a newer question.
  if (!open || !token.current()) co_return;
  pricing_ = false;
  // Also assigned on success, where it is null and so removes an earlier refusal.
  quoteError_ = error;
  // After a failure the previous quote stays and summary() still has rows, but quoteError_ keeps
  // priced() false.
  if (quote) quote_ = quote;
  Q_EMIT changed();
}

QString PurchaseModel::refusal() const {
  // While a new price is awaited, the stored error still belongs to the earlier question and is
  // held back.
  return quoteError_ && !pricing_ ? purchaseRefusal(quoteError_) : QString();
}

bool PurchaseModel::passing() const {
  const auto texts = l10n::texts();
  const QString why = refusal();
  // Told apart by wording, so purchaseRefusal() has to return exactly these texts for the two
  // cases.
  return why == texts.purchase_refusedGeneric() || why == texts.purchase_refusedGateway();
}

QVariantList PurchaseModel::summary() const {
  if (!quote_) return {};
  const auto texts = l10n::texts();
  const auto& quote = quote_->quote;
  // Cycle and currency come from the quote, not from cycle_, so the labels match the amounts even
  // while another price is awaited.
  const bool annual = quote.cycle == BillingCycle::annual;
  const auto money = [&](std::int64_t cents) { return moneyText(cents, quote.currency); };

  QVariantList lines{
      lineOf(texts.purchase_pricePerHost(),
             texts.purchase_perHostMo(money(monthlyPart(quote.unitPriceCents, quote.cycle)))),
      quote.isAddSeats() ? lineOf(texts.purchase_hostsAdded(), QString::number(quote.chargedSeats))
                         : lineOf(texts.purchase_numberOfHosts(), QString::number(quote.seats)),
      lineOf(texts.purchase_billingCycleLower(), cycleText(quote.cycle))};
  if (quote.isAddSeats())
    lines += lineOf(texts.purchase_subtotal(), money(quote.subtotalCents),
                    quote.periodEndsAt ? texts.purchase_proratedTo(planDayText(quote.periodEndsAt))
                                       : QString());
  else
    lines += lineOf(annual ? texts.purchase_yearlySubtotal() : texts.purchase_monthlySubtotal(),
                    money(quote.subtotalCents));
  // The credit is turned negative for display: 500 cents are shown as -500 cents.
  if (quote.creditCents != 0) lines += lineOf(texts.purchase_credit(), money(-quote.creditCents));
  if (quote.vatRateBps != 0)
    lines += lineOf(texts.purchase_vat(rateText(quote.vatRateBps)), money(quote.vatCents));
  auto total = lineOf(annual ? texts.purchase_totalYearly() : texts.purchase_totalMonthly(),
                      money(quote.totalCents));
  total[u"total"_s] = true;
  lines += total;
  return lines;
}

QString PurchaseModel::nextBilling() const {
  return quote_ && quote_->quote.periodEndsAt
             ? l10n::texts().purchase_nextBillingOn(planDayText(quote_->quote.periodEndsAt))
             : QString();
}

QVariantList PurchaseModel::facts() const {
  if (!quote_) return {};
  const auto texts = l10n::texts();
  const auto& quote = quote_->quote;
  QVariantList lines{lineOf(texts.purchase_plan(), planName()),
                     lineOf(texts.purchase_kind(), kindText(quote.kind)),
                     lineOf(texts.purchase_numberOfHostsTitle(), QString::number(quote.seats)),
                     lineOf(texts.purchase_billingCycle(), cycleText(quote.cycle))};
  if (quote.periodStartsAt)
    lines += lineOf(texts.purchase_startDate(), planDayText(quote.periodStartsAt));
  if (quote.periodEndsAt)
    lines += lineOf(texts.purchase_endDate(), planDayText(quote.periodEndsAt));
  if (!company().isEmpty()) lines += lineOf(texts.purchase_company(), kit::plainLine(company()));
  return lines;
}

// --- The way through ---

void PurchaseModel::goTo(int step) {
  // Out-of-range steps end at the nearest one: -1 becomes Plan and 7 becomes Payment.
  step_ = std::clamp<int>(step, Plan, Payment);
  Q_EMIT changed();
}

void PurchaseModel::pay() {
  if (!priced()) return;
  reopen();
  submit({}, [this] { return checkOut(); });
}

kit::Task<> PurchaseModel::checkOut() {
  const auto open = life();
  // order_ starts as the order the page was asked to replace and later holds the one placed here,
  // so a second attempt names the first as the order to replace.
  const auto earlier = order_.isEmpty() ? std::nullopt : std::optional(order_);
  const auto begun = co_await billed(
      container().read(data::billingRepositoryProvider)->checkout(purchase(), earlier));
  if (!open) co_return;
  // Stored before the browser is tried: if opening fails, the throw below keeps the page on its
  // step, and the next pay() still passes this order on.
  order_ = begun.orderRef;
  if (!container().read(providers::openAddressProvider)(begun.gatewayUrl))
    throw data::Failure(l10n::texts().purchase_refusedGateway());
  goTo(Payment);
}

}  // namespace ui

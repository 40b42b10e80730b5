/*
 * Asks for an order again and again and turns its state into the title, text, icon and tone of the
 * page. watch() writes order_ and missing_, the timer set in start() writes late_, and look()
 * picks from these three the row that the getters read. The asking stops once the order has ended
 * or is not found; a paid order then also triggers the callback for a changed plan.
 */
#include "payment_model.h"

#include "data/repositories/billing_repository.h"
#include "kit/log.h"
#include "kit/state/basics.h"
#include "kit/text.h"
#include "l10n/localization.h"
#include "plan_texts.h"
#include "providers/plans/plans.h"
#include "purchase_link.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace ui {
namespace {

using PaymentTexts = l10n::AppLocalizations;

constexpr auto betweenQuestions = 3s;
// Changes only what is shown: after it late_ swaps the checking look for the slow one, while
// watch() keeps asking.
constexpr auto longWait = 120s;

}  // namespace

// How an order ends. Any other status says that it has not yet.
const PaymentModel::Look PaymentModel::looks[] = {
    {"PAID", &PaymentTexts::paymentResult_paidTitle, nullptr, "check-circle", "success"},
    {"REVIEW", &PaymentTexts::paymentResult_heldTitle, &PaymentTexts::paymentResult_heldBody,
     "shield-check", ""},
    {"REJECTED", &PaymentTexts::paymentResult_failedTitle,
     &PaymentTexts::paymentResult_rejectedBody, "x-circle", "danger"},
    {"FAILED", &PaymentTexts::paymentResult_failedTitle, &PaymentTexts::paymentResult_failedBody,
     "x-circle", "danger", true},
    {"CANCELLED", &PaymentTexts::paymentResult_failedTitle, &PaymentTexts::paymentResult_failedBody,
     "x-circle", "danger", true},
    {"EXPIRED", &PaymentTexts::paymentResult_failedTitle, &PaymentTexts::paymentResult_failedBody,
     "x-circle", "danger", true},
};
// The empty status marks a look that is no end of an order; isSettled() tests its first character.
// The two looks below follow the same rule.
const PaymentModel::Look PaymentModel::checking{"", &PaymentTexts::paymentResult_checking,
                                                &PaymentTexts::paymentResult_checkingBody, "clock",
                                                ""};
const PaymentModel::Look PaymentModel::slow{"", &PaymentTexts::paymentResult_slowTitle,
                                            &PaymentTexts::paymentResult_slowBody, "clock", ""};
const PaymentModel::Look PaymentModel::notFound{"", &PaymentTexts::paymentResult_notFound, nullptr,
                                                "question", "warning"};

// The order of the tests matters. A missing order wins over a status known from before, and late_
// counts only when no row matches, so an order that is paid after the long wait still shows as
// paid.
const PaymentModel::Look& PaymentModel::look() const {
  if (missing_) return notFound;
  for (const auto& look : looks)
    if (order_ && order_->status == QLatin1StringView(look.status)) return look;
  return late_ ? slow : checking;
}

// False for a missing order as well, which is why waiting() tests missing_ besides.
bool PaymentModel::isSettled() const { return *look().status != '\0'; }

void PaymentModel::start() {
  // Its name for the plan.
  follow(providers::planCatalogueProvider, [this](const auto&) { Q_EMIT changed(); });
  lateness_ = container().read(kit::clockProvider)->after(longWait, [this] {
    late_ = true;
    Q_EMIT changed();
  });
  // The reference has to be set before start(): an empty one shows as not found at once, and
  // nothing is asked.
  missing_ = orderRef_.isEmpty();
  if (!missing_) kit::spawn(watch(), u"[plans] watching a payment"_s);
}

kit::Task<> PaymentModel::watch() {
  const auto open = life();
  const auto clock = container().read(kit::clockProvider);
  const auto billing = container().read(data::billingRepositoryProvider);
  while (true) {
    std::optional<data::PaymentOrderStatus> order;
    bool missing = false;
    try {
      order = co_await billing->order(orderRef_);
    } catch (const data::BillingException& refused) {
      // Only a 404 ends the asking. Any other refusal leaves order empty and missing false, so the
      // loop tries again after the pause.
      missing = refused.statusCode == 404;
    } catch (const std::exception&) {
      // The next answer may be one to read.
      kit::logWarning(u"[plans] "_s + kit::currentErrorText());
    }
    // The model may be gone after a wait, so this comes before any member is touched; the same
    // holds after the sleep below.
    if (!open) co_return;
    missing_ = missing;
    // A question that failed keeps the order from the last good answer.
    if (order) order_ = order;
    Q_EMIT changed();
    if (!waiting()) break;
    co_await kit::sleep(*clock, betweenQuestions);
    if (!open) co_return;
  }
  if (order_ && order_->isPaid()) container().read(providers::planChangedProvider)();
}

QString PaymentModel::text() const {
  if (missing_ || !order_ || !order_->isPaid()) return shown(look().text);
  // Until the catalogue is there the list is empty and the plan goes by its package code;
  // following the catalogue in start() brings the name in later.
  const auto plans = container().read(providers::planCatalogueProvider).data();
  return l10n::texts().paymentResult_paidBody(
      planNameText(plans.value_or(QList<data::Plan>()), order_->packageCode), int(order_->seats),
      planDayText(order_->periodEndsAt));
}

QString PaymentModel::reference() const {
  if (!order_ || missing_) return {};
  return l10n::texts().paymentResult_reference(kit::plainLine(order_->orderRef)) + u" · "_s +
         moneyText(order_->totalCents, order_->currency);
}

QString PaymentModel::linkToRepeat() const {
  return order_ ? purchaseLink(order_->packageCode, order_->cycle, order_->seats, orderRef_)
                : QString();
}

}  // namespace ui

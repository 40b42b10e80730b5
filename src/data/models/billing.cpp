#include "data/models/billing.h"

#include "data/record.h"

namespace data {
namespace {

// Whatever is not written as annual is monthly.
BillingCycle readCycle(const kit::Json* value) {
  return value && *value == wireName(BillingCycle::annual) ? BillingCycle::annual
                                                           : BillingCycle::monthly;
}
std::optional<BillingCycle> readOptionalCycle(const kit::Json* value) {
  if (!value) return std::nullopt;
  return readCycle(value);
}

using Profile = BillingProfile;
constexpr Field<Profile> profileFields[] = {
    field<&Profile::name>,        field<&Profile::email>, field<&Profile::phone>,
    field<&Profile::addressLine>, field<&Profile::city>,  field<&Profile::postcode>,
    field<&Profile::country>,
};

using Quote = BillingQuote;
constexpr Field<Quote> quoteFields[] = {
    field<&Quote::kind>,
    field<&Quote::packageCode>,
    field<&Quote::packageName>,
    readBy<&Quote::cycle, readCycle>,
    lenient<&Quote::seats>,
    lenient<&Quote::chargedSeats>,
    lenient<&Quote::unitPriceCents>,
    lenient<&Quote::subtotalCents>,
    lenient<&Quote::creditCents>,
    lenient<&Quote::vatRateBps>,
    lenient<&Quote::vatCents>,
    lenient<&Quote::totalCents>,
    field<&Quote::currency>,
    serverTime<&Quote::periodStartsAt>,
    serverTime<&Quote::periodEndsAt>,
};

using Sub = BillingSubscription;
constexpr Field<Sub> subscriptionFields[] = {
    field<&Sub::companyName>,
    field<&Sub::packageCode>,
    field<&Sub::seats>,
    readBy<&Sub::cycle, readOptionalCycle>,
};
// These stand in the member "scheduled".
constexpr Field<Sub> scheduledFields[] = {
    serverTime<&Sub::periodEndsAt>,
    field<&Sub::pendingSeats>,
    serverTime<&Sub::pendingSeatsEffectiveAt>,
    lenient<&Sub::cancelAtPeriodEnd>,
};

using Line = BillingInvoiceLine;
constexpr Field<Line> lineFields[] = {
    field<&Line::description>,
    lenient<&Line::quantity>,
    lenient<&Line::unitPriceCents>,
    lenient<&Line::amountCents>,
};

using Invoice = BillingInvoice;
constexpr Field<Invoice> invoiceFields[] = {
    lenient<&Invoice::id>,
    field<&Invoice::invoiceNumber>,
    field<&Invoice::orderRef>,
    field<&Invoice::kind>,
    field<&Invoice::status>,
    lenient<&Invoice::subtotalCents>,
    lenient<&Invoice::creditCents>,
    lenient<&Invoice::vatRateBps>,
    lenient<&Invoice::vatCents>,
    lenient<&Invoice::totalCents>,
    field<&Invoice::currency>,
    field<&Invoice::packageCode>,
    readBy<&Invoice::cycle, readOptionalCycle>,
    field<&Invoice::seats>,
    serverTime<&Invoice::periodStartsAt>,
    serverTime<&Invoice::periodEndsAt>,
    serverTime<&Invoice::issuedAt>,
    serverTime<&Invoice::dueAt>,
    serverTime<&Invoice::paidAt>,
    readBy<&Invoice::lines, lenientList<BillingInvoiceLine>>,
};

using Order = PaymentOrderStatus;
constexpr Field<Order> orderFields[] = {
    field<&Order::orderRef>,     field<&Order::status>,   field<&Order::kind>,
    field<&Order::packageCode>,  lenient<&Order::seats>,  readBy<&Order::cycle, readCycle>,
    lenient<&Order::totalCents>, field<&Order::currency>, serverTime<&Order::periodEndsAt>,
};

}  // namespace

BillingProfile BillingProfile::fromJson(const kit::Json& json) {
  return readRecord(json, profileFields);
}
kit::Json BillingProfile::toJson() const { return writeRecord(*this, profileFields); }

BillingQuote BillingQuote::fromJson(const kit::Json& json) { return readRecord(json, quoteFields); }

BillingSubscription BillingSubscription::fromJson(const kit::Json& json) {
  auto subscription = readRecord(json, subscriptionFields);
  const auto* scheduled = kit::member(json, "scheduled");
  if (scheduled && scheduled->is_object()) readInto(subscription, *scheduled, scheduledFields);
  return subscription;
}

BillingInvoiceLine BillingInvoiceLine::fromJson(const kit::Json& json) {
  return readRecord(json, lineFields);
}

BillingInvoice BillingInvoice::fromJson(const kit::Json& json) {
  return readRecord(json, invoiceFields);
}

PaymentOrderStatus PaymentOrderStatus::fromJson(const kit::Json& json) {
  return readRecord(json, orderFields);
}

}  // namespace data

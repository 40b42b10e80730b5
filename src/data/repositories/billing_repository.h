// Buying and changing a plan. Every refusal is a BillingException with the service's code.
#pragma once

#include "data/models/billing.h"
#include "data/repositories/replies.h"

namespace data {

// What is to be bought.
struct Purchase {
  QString packageCode;
  BillingCycle cycle = BillingCycle::monthly;
  std::int64_t seats = 0;
};

struct QuoteResult {
  std::optional<QString> companyName;
  BillingQuote quote;
};

struct CheckoutResult {
  QString gatewayUrl;  // the page where it is paid
  QString orderRef;
};

struct InvoicePage {
  QList<BillingInvoice> invoices;
  std::int64_t page = 0;
  std::int64_t total = 0;
};

class BillingRepository {
 public:
  explicit BillingRepository(std::shared_ptr<core::ApiClient> client)
      : client_(std::move(client)) {}

  kit::Task<std::optional<BillingProfile>> profile();
  kit::Task<BillingProfile> saveProfile(const BillingProfile& profile);

  kit::Task<QuoteResult> quote(const Purchase& purchase);
  kit::Task<CheckoutResult> checkout(const Purchase& purchase,
                                     const std::optional<QString>& replacesOrderRef = {});
  kit::Task<PaymentOrderStatus> order(const QString& orderRef);

  kit::Task<BillingSubscription> subscription();
  kit::Task<InvoicePage> invoices(std::int64_t page, std::int64_t size);

  // Changes that wait for the end of the paid period
  kit::Task<kit::Json> unsubscribe();
  kit::Task<kit::Json> resume();
  kit::Task<kit::Json> scheduleSeatReduction(std::int64_t seats);
  kit::Task<kit::Json> withdrawSeatReduction();

 private:
  std::shared_ptr<core::ApiClient> client_;
};

extern const kit::Provider<std::shared_ptr<BillingRepository>> billingRepositoryProvider;

}  // namespace data

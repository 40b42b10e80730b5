// The objects of a purchase. Money is in hundredths of the currency's unit, rates in hundredths of
// a percent.
#pragma once

#include <optional>

#include "data/wire_value.h"

namespace data {

enum class BillingCycle { monthly, annual };
constexpr std::array<std::string_view, 2> wireNames(BillingCycle) { return {"MONTHLY", "ANNUAL"}; }

// Who the invoices go to.
struct BillingProfile {
  QString name;
  QString email;
  QString phone;
  QString addressLine;
  QString city;
  QString postcode;
  QString country;

  static BillingProfile fromJson(const kit::Json& json);
  kit::Json toJson() const;
  friend bool operator==(const BillingProfile&, const BillingProfile&) = default;
};

// A priced offer for a purchase or a change of seats.
struct BillingQuote {
  QString kind = QStringLiteral("NEW");  // or "UPGRADE", "RENEWAL", "ADD_SEATS"
  std::optional<QString> packageCode;
  std::optional<QString> packageName;
  BillingCycle cycle = BillingCycle::monthly;
  std::int64_t seats = 0;
  std::int64_t chargedSeats = 0;
  std::int64_t unitPriceCents = 0;
  std::int64_t subtotalCents = 0;
  std::int64_t creditCents = 0;
  std::int64_t vatRateBps = 0;
  std::int64_t vatCents = 0;
  std::int64_t totalCents = 0;
  QString currency = QStringLiteral("BDT");
  std::optional<kit::Instant> periodStartsAt;
  std::optional<kit::Instant> periodEndsAt;

  static BillingQuote fromJson(const kit::Json& json);
  bool isAddSeats() const { return kind == "ADD_SEATS"; }
  friend bool operator==(const BillingQuote&, const BillingQuote&) = default;
};

// The paid subscription with the changes that wait for the end of its period.
struct BillingSubscription {
  std::optional<QString> companyName;
  std::optional<QString> packageCode;
  std::optional<std::int64_t> seats;
  std::optional<BillingCycle> cycle;
  std::optional<kit::Instant> periodEndsAt;
  std::optional<std::int64_t> pendingSeats;
  std::optional<kit::Instant> pendingSeatsEffectiveAt;
  bool cancelAtPeriodEnd = false;

  static BillingSubscription fromJson(const kit::Json& json);
  friend bool operator==(const BillingSubscription&, const BillingSubscription&) = default;
};

struct BillingInvoiceLine {
  QString description;
  std::int64_t quantity = 0;
  std::int64_t unitPriceCents = 0;
  std::int64_t amountCents = 0;

  static BillingInvoiceLine fromJson(const kit::Json& json);
  friend bool operator==(const BillingInvoiceLine&, const BillingInvoiceLine&) = default;
};

struct BillingInvoice {
  std::int64_t id = 0;
  QString invoiceNumber;
  std::optional<QString> orderRef;
  std::optional<QString> kind;
  QString status;
  std::int64_t subtotalCents = 0;
  std::int64_t creditCents = 0;
  std::int64_t vatRateBps = 0;
  std::int64_t vatCents = 0;
  std::int64_t totalCents = 0;
  QString currency = QStringLiteral("BDT");
  std::optional<QString> packageCode;
  std::optional<BillingCycle> cycle;
  std::optional<std::int64_t> seats;
  std::optional<kit::Instant> periodStartsAt;
  std::optional<kit::Instant> periodEndsAt;
  std::optional<kit::Instant> issuedAt;
  std::optional<kit::Instant> dueAt;
  std::optional<kit::Instant> paidAt;
  QList<BillingInvoiceLine> lines;

  static BillingInvoice fromJson(const kit::Json& json);
  friend bool operator==(const BillingInvoice&, const BillingInvoice&) = default;
};

struct PaymentOrderStatus {
  QString orderRef;
  QString status = QStringLiteral(
      "PENDING");  // or "PAID", "REVIEW", "REJECTED", "FAILED", "CANCELLED", "EXPIRED"
  std::optional<QString> kind;
  QString packageCode;
  std::int64_t seats = 0;
  BillingCycle cycle = BillingCycle::monthly;
  std::int64_t totalCents = 0;
  QString currency = QStringLiteral("BDT");
  std::optional<kit::Instant> periodEndsAt;

  static PaymentOrderStatus fromJson(const kit::Json& json);
  bool isPending() const { return status == "PENDING"; }
  bool isPaid() const { return status == "PAID"; }
  friend bool operator==(const PaymentOrderStatus&, const PaymentOrderStatus&) = default;
};

// A billing call that failed: the service's refusal code, or "unknown".
class BillingException : public std::runtime_error {
 public:
  BillingException(const QString& code, const QString& message,
                   std::optional<int> statusCode = std::nullopt)
      : std::runtime_error((code + ": " + message).toStdString()),
        code(code),
        message(message),
        statusCode(statusCode) {}

  QString code;
  QString message;
  std::optional<int> statusCode;
};

}  // namespace data

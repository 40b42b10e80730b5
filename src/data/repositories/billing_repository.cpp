#include "data/repositories/billing_repository.h"

using namespace Qt::StringLiterals;

namespace data {
namespace {

using kit::Json;
using kit::Task;

template <typename T>
T memberOr(const Json& body, const char* key, T otherwise) {
  const auto& value = memberOf(body, key);
  if (!value.is_null()) readValue(key, value, otherwise);
  return otherwise;
}

template <typename T>
T requiredMember(const Json& body, const char* key) {
  T result;
  readValue(key, memberOf(body, key), result);
  return result;
}

// The service refuses with a status, or with a success whose body says that it failed.
Task<Json> answered(Task<Reply> call) {
  Reply reply;
  try {
    reply = co_await call;
  } catch (const core::ApiException& error) {
    const Json said = error.data.value_or(Json());
    if (error.statusCode != 200)
      throw BillingException(memberOr(said, "code", u"unknown"_s), error.message(),
                             error.statusCode);
    reply = {.status = 200, .data = said};
  }
  if (kit::boolMember(reply.data, "success") == false)
    throw BillingException(memberOr(reply.data, "code", u"unknown"_s),
                           memberOr(reply.data, "message", QString()), reply.status);
  co_return reply.data.is_object() ? reply.data : Json::object();
}

template <typename Read>
Task<std::invoke_result_t<Read, const Json&>> billed(Task<Reply> call, Read read) {
  const auto body = co_await answered(std::move(call));
  co_return read(body);
}

Json writePurchase(const Purchase& purchase) {
  return {{"packageCode", purchase.packageCode},
          {"cycle", writeValue(purchase.cycle)},
          {"seats", purchase.seats}};
}

}  // namespace

Task<std::optional<BillingProfile>> BillingRepository::profile() {
  return billed(client_->get(u"/admin/billing/profile"_s),
                [](const Json& body) -> std::optional<BillingProfile> {
                  const auto& profile = memberOf(body, "profile");
                  if (!profile.is_object()) return std::nullopt;
                  return BillingProfile::fromJson(profile);
                });
}
Task<BillingProfile> BillingRepository::saveProfile(const BillingProfile& profile) {
  return billed(client_->put(u"/admin/billing/profile"_s, profile.toJson()),
                [](const Json& body) { return requiredMember<BillingProfile>(body, "profile"); });
}

Task<QuoteResult> BillingRepository::quote(const Purchase& purchase) {
  return billed(client_->post(u"/admin/billing/quote"_s, writePurchase(purchase)),
                [](const Json& body) {
                  return QuoteResult{memberOr(body, "companyName", std::optional<QString>()),
                                     requiredMember<BillingQuote>(body, "quote")};
                });
}
Task<CheckoutResult> BillingRepository::checkout(const Purchase& purchase,
                                                 const std::optional<QString>& replacesOrderRef) {
  Json order = writePurchase(purchase);
  if (replacesOrderRef) order["replacesOrderRef"] = *replacesOrderRef;
  return billed(client_->post(u"/admin/billing/checkout"_s, order), [](const Json& body) {
    return CheckoutResult{requiredMember<QString>(body, "gatewayUrl"),
                          requiredMember<QString>(body, "orderRef")};
  });
}
Task<PaymentOrderStatus> BillingRepository::order(const QString& orderRef) {
  return billed(client_->get(core::ApiEndpoints::billingOrder(orderRef)),
                [](const Json& body) { return requiredMember<PaymentOrderStatus>(body, "order"); });
}

Task<BillingSubscription> BillingRepository::subscription() {
  return billed(client_->get(u"/admin/billing/subscription"_s), BillingSubscription::fromJson);
}
Task<InvoicePage> BillingRepository::invoices(std::int64_t page, std::int64_t size) {
  const kit::QueryItems query{{u"page"_s, QString::number(page)},
                              {u"size"_s, QString::number(size)}};
  return billed(client_->get(u"/admin/billing/invoices"_s, query), [page](const Json& body) {
    const auto& invoices = memberOf(body, "invoices");
    if (!invoices.is_null() && !invoices.is_array()) throw RecordError("'invoices' is not a list");
    return InvoicePage{lenientList<BillingInvoice>(body, "invoices"), memberOr(body, "page", page),
                       memberOr(body, "total", std::int64_t{0})};
  });
}

Task<Json> BillingRepository::unsubscribe() {
  return answered(client_->post(u"/admin/billing/subscription/unsubscribe"_s));
}
Task<Json> BillingRepository::resume() {
  return answered(client_->post(u"/admin/billing/subscription/resume"_s));
}
Task<Json> BillingRepository::scheduleSeatReduction(std::int64_t seats) {
  return answered(
      client_->post(u"/admin/billing/subscription/seats/schedule"_s, Json{{"seats", seats}}));
}
Task<Json> BillingRepository::withdrawSeatReduction() {
  return answered(client_->remove(u"/admin/billing/subscription/seats/schedule"_s));
}

const kit::Provider<std::shared_ptr<BillingRepository>> billingRepositoryProvider{
    "billingRepository", [](kit::Ref ref) {
      return std::make_shared<BillingRepository>(ref.read(core::apiClientProvider));
    }};

}  // namespace data

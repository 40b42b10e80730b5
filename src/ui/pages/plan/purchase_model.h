// A purchase on its way: plan and hosts, company, review, payment. The service names the price of
// whatever is chosen.
#pragma once

#include "data/repositories/billing_repository.h"
#include "kit/tasks.h"
#include "plan_page_model.h"

namespace ui {

class PurchaseModel : public PlanPageModel {
  Q_OBJECT
  QML_ELEMENT
  // What the page was opened with; the number of hosts may be missing.
  Q_PROPERTY(QString plan MEMBER code_ FINAL)
  Q_PROPERTY(QString wantedCycle MEMBER wantedCycle_ FINAL)
  Q_PROPERTY(QVariant wantedSeats MEMBER wantedSeats_ FINAL)
  Q_PROPERTY(QString replaces MEMBER order_ FINAL)

  Q_PROPERTY(int step READ step NOTIFY changed FINAL)
  Q_PROPERTY(QString title READ title NOTIFY changed FINAL)
  // There is such a plan.
  Q_PROPERTY(bool known READ known NOTIFY changed FINAL)
  Q_PROPERTY(QString planName READ planName NOTIFY changed FINAL)
  Q_PROPERTY(QString planNote READ planNote NOTIFY changed FINAL)

  Q_PROPERTY(int hosts READ hosts WRITE setHosts NOTIFY changed FINAL)
  Q_PROPERTY(int mostHosts READ mostHosts NOTIFY changed FINAL)
  Q_PROPERTY(QString currentHosts READ currentHosts NOTIFY changed FINAL)
  Q_PROPERTY(QString upTo READ upTo NOTIFY changed FINAL)
  Q_PROPERTY(QString hostLimit READ hostLimit NOTIFY changed FINAL)
  // {value, text, note, price, saving}
  Q_PROPERTY(QVariantList cycles READ cycles NOTIFY changed FINAL)
  Q_PROPERTY(bool annual READ annual WRITE setAnnual NOTIFY changed FINAL)

  // The price is asked for; why there is none, and whether that may pass; {label, value, note,
  // total}.
  Q_PROPERTY(bool pricing READ pricing NOTIFY changed FINAL)
  Q_PROPERTY(QString refusal READ refusal NOTIFY changed FINAL)
  Q_PROPERTY(bool passing READ passing NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList summary READ summary NOTIFY changed FINAL)
  Q_PROPERTY(QString nextBilling READ nextBilling NOTIFY changed FINAL)
  Q_PROPERTY(bool priced READ priced NOTIFY changed FINAL)
  Q_PROPERTY(QString company READ company NOTIFY changed FINAL)
  // What is bought, {label, value}.
  Q_PROPERTY(QVariantList facts READ facts NOTIFY changed FINAL)
  Q_PROPERTY(QString order READ order NOTIFY changed FINAL)

 public:
  enum Step { Plan, Company, Review, Payment };
  Q_ENUM(Step)

  int step() const { return step_; }
  QString title() const;
  bool known() const { return chosen().has_value(); }
  QString planName() const;
  QString planNote() const;

  int hosts() const { return hosts_; }
  void setHosts(int hosts);
  int mostHosts() const;
  QString currentHosts() const;
  QString upTo() const;
  QString hostLimit() const;
  QVariantList cycles() const;
  bool annual() const { return cycle_ == data::BillingCycle::annual; }
  void setAnnual(bool annual);

  bool pricing() const { return pricing_; }
  QString refusal() const;
  bool passing() const;
  QVariantList summary() const;
  QString nextBilling() const;
  bool priced() const { return !pricing_ && quote_ && !quoteError_; }
  QString company() const { return quote_ ? quote_->companyName.value_or(QString()) : QString(); }
  QVariantList facts() const;
  const QString& order() const { return order_; }

  Q_INVOKABLE void goTo(int step);
  Q_INVOKABLE void askPrice();
  // Opens the payment page in the browser.
  Q_INVOKABLE void pay();

 protected:
  void start() override;
  void arrived() override;

 private:
  std::optional<data::Plan> chosen() const;
  std::optional<std::int64_t> limit() const;
  data::Purchase purchase() const { return {code_, cycle_, hosts_}; }
  void choose();
  kit::Task<> loadPrice();
  kit::Task<> checkOut();

  QString code_, wantedCycle_;
  QVariant wantedSeats_;
  bool begun_ = false;

  int step_ = Plan;
  int hosts_ = 1;
  data::BillingCycle cycle_ = data::BillingCycle::monthly;

  std::unique_ptr<kit::Debounce> asking_;
  kit::Generation question_;
  bool pricing_ = false;
  std::optional<data::QuoteResult> quote_;
  std::exception_ptr quoteError_;
  // The newest one; the next takes its place.
  QString order_;
};

}  // namespace ui

// The paid plan, what is planned to change of it, and the two ways to pay for less.
#pragma once

#include "data/repositories/billing_repository.h"
#include "plan_page_model.h"

namespace ui {

class SubscriptionModel : public PlanPageModel {
  Q_OBJECT
  QML_ELEMENT
  // A paid period runs.
  Q_PROPERTY(bool running READ running NOTIFY changed FINAL)
  Q_PROPERTY(QString planName READ planName NOTIFY changed FINAL)
  Q_PROPERTY(int hosts READ hosts NOTIFY changed FINAL)
  Q_PROPERTY(QString hostsLine READ hostsLine NOTIFY changed FINAL)
  Q_PROPERTY(QString periodEnd READ periodEnd NOTIFY changed FINAL)
  // The changes to come, empty where there is none.
  Q_PROPERTY(QString ending READ ending NOTIFY changed FINAL)
  Q_PROPERTY(QString reducing READ reducing NOTIFY changed FINAL)

 public:
  bool running() const;
  QString planName() const;
  int hosts() const { return int(paid().seats.value_or(0)); }
  QString hostsLine() const;
  QString periodEnd() const;
  QString ending() const;
  QString reducing() const;

  Q_INVOKABLE void resume();
  Q_INVOKABLE void withdraw();

 protected:
  void start() override;

 private:
  data::BillingSubscription paid() const;
  using Call = kit::Task<kit::Json> (*)(data::BillingRepository& billing);
  void change(Call call);
};

// Fewer hosts, or none at all, from the next period on.
class LessPlanModel : public FormModel {
  Q_OBJECT
  QML_ELEMENT
 public:
  Q_INVOKABLE void reduceTo(int hosts);
  Q_INVOKABLE void unsubscribe();
};

}  // namespace ui

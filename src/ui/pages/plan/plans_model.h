// What there is to buy, and the plan in use.
#pragma once

#include "data/models/billing.h"
#include "data/models/plan.h"
#include "plan_page_model.h"

namespace ui {

class PlansModel : public PlanPageModel {
  Q_OBJECT
  QML_ELEMENT
  // Which prices are shown, and what the yearly ones save.
  Q_PROPERTY(bool annual READ annual WRITE setAnnual NOTIFY changed FINAL)
  Q_PROPERTY(QString saving READ saving NOTIFY changed FINAL)
  // {code, name, note, price, period, figures, current, recommended, action}
  Q_PROPERTY(QVariantList plans READ plans NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList comparison READ comparison NOTIFY changed FINAL)
  // {name, price, period, validity, figures, paid}; nothing without an active plan.
  Q_PROPERTY(QVariantMap mine READ mine NOTIFY changed FINAL)
  // {code, title, reasons}; nothing when no plan offers more.
  Q_PROPERTY(QVariantMap upgrade READ upgrade NOTIFY changed FINAL)

 public:
  bool annual() const { return annual_; }
  void setAnnual(bool annual);
  QString saving() const;
  QVariantList plans() const;
  QVariantList comparison() const;
  QVariantMap mine() const;
  QVariantMap upgrade() const;

  Q_INVOKABLE QString linkTo(const QString& plan) const;
  // The plan in use again, with so many hosts more.
  Q_INVOKABLE QString linkToMore(int hosts) const;

 protected:
  void start() override;

 private:
  QList<data::Plan> catalogue() const;
  std::optional<data::MySubscription> subscription() const;
  // Its place among the plans; below all of them without one.
  std::int64_t rankInUse() const;

  bool annual_ = false;
};

}  // namespace ui

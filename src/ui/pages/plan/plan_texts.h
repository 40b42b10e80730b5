// How the plan pages write money, limits and refusals.
#pragma once

#include <QVariantList>

#include "data/models/billing.h"
#include "data/models/plan.h"
#include "kit/task.h"

namespace ui {

// "BDT 1,200", "BDT 1,200.50".
QString moneyText(std::int64_t cents, const QString& currency);
QString moneyText(std::int64_t cents, const std::optional<QString>& currency);
// What the catalogue calls a plan, or else its code.
QString planNameText(const QList<data::Plan>& catalogue, const QString& code);
// "3 March 2026".
QString planDayText(const std::optional<kit::Instant>& time);
// "Monthly", "Yearly".
QString cycleText(data::BillingCycle cycle);

// What is saved by paying for a whole year, in whole percent.
int annualSaving(const data::Plan& plan);

using PlanAmounts = data::KeyedList<std::int64_t>;
// The numbers to know of a plan: {icon, label, value}.
QVariantList planFigures(const PlanAmounts& limits);
// What a plan has more than the present one: {icon, title, text}.
QVariantList upgradeReasons(const PlanAmounts& present, const PlanAmounts& better);
// All plans side by side: {heading, label, cells}. A heading stands above the first line of a
// group; a cell is a text, or true or false.
QVariantList planComparison(const QList<data::Plan>& plans);

// What people read when a billing call has failed.
QString purchaseRefusal(const std::exception_ptr& error);

// The call, failing with that text.
template <typename T>
kit::Task<T> billed(kit::Task<T> call) {
  try {
    co_return co_await call;
  } catch (...) {
    const auto text = purchaseRefusal(std::current_exception()).toStdString();
    std::throw_with_nested(std::runtime_error(text));
  }
}

}  // namespace ui

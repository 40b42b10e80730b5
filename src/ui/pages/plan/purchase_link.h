// Where a plan is bought.
#pragma once

#include <QString>

#include "data/models/billing.h"
#include "kit/uri.h"

namespace ui {

// `replaces` is an earlier order that this one takes the place of.
inline QString purchaseLink(const QString& plan, data::BillingCycle cycle,
                            std::optional<std::int64_t> seats = {}, const QString& replaces = {}) {
  using namespace Qt::StringLiterals;
  QString link = u"/plan-subscription/purchase?plan="_s + kit::encodeSegment(plan) + u"&cycle="_s +
                 data::writeValue(cycle).get<QString>();
  if (seats) link += u"&seats="_s + QString::number(*seats);
  if (!replaces.isEmpty()) link += u"&replaces="_s + kit::encodeSegment(replaces);
  return link;
}

}  // namespace ui

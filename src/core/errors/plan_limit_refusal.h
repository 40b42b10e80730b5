// The service's refusal of something that the customer's plan does not include.
#pragma once

#include <optional>

#include <QString>

#include "kit/json.h"

namespace core {

struct PlanLimitRefusal {
  QString metricKey;
  qint64 limit = -1;      // negative: not told
  qint64 requested = -1;  // negative: not told
  QString message;        // the service's own wording

  // From the body of an error answer.
  static std::optional<PlanLimitRefusal> fromResponse(const kit::Json& body);

  // One line, as which a refusal travels where only an error's text does.
  QString encode() const;
  static std::optional<PlanLimitRefusal> tryParse(const QString& text);

  friend bool operator==(const PlanLimitRefusal&, const PlanLimitRefusal&) = default;
};

}  // namespace core

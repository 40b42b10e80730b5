#include "core/errors/plan_limit_refusal.h"

#include <QStringList>

using namespace Qt::StringLiterals;

namespace core {
namespace {

const QString mark = u"plan_limit"_s;

}  // namespace

std::optional<PlanLimitRefusal> PlanLimitRefusal::fromResponse(const kit::Json& body) {
  const auto metric = kit::textMember(body, "metricKey");
  if (!metric || metric->isEmpty()) return std::nullopt;
  return PlanLimitRefusal{*metric, kit::integerMember(body, "limit").value_or(-1),
                          kit::integerMember(body, "requested").value_or(-1),
                          kit::textMember(body, "message").value_or(QString())};
}

QString PlanLimitRefusal::encode() const {
  return QStringList{mark, metricKey, QString::number(limit), QString::number(requested), message}
      .join(u'|');
}

std::optional<PlanLimitRefusal> PlanLimitRefusal::tryParse(const QString& text) {
  const QStringList parts = text.split(u'|');
  if (parts.size() < 5 || parts[0] != mark) return std::nullopt;
  bool limitRead = false;
  bool requestedRead = false;
  const PlanLimitRefusal refusal{parts[1], parts[2].toLongLong(&limitRead),
                                 parts[3].toLongLong(&requestedRead), parts.sliced(4).join(u'|')};
  if (!limitRead || !requestedRead) return std::nullopt;
  return refusal;
}

}  // namespace core

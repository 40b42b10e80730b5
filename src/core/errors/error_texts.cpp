#include "core/errors/error_texts.h"

#include <QRegularExpression>

#include "core/errors/api_exception.h"
#include "core/errors/cause.h"
#include "core/errors/trouble.h"
#include "core/errors/unworded.h"
#include "kit/log.h"

using namespace Qt::StringLiterals;
using l10n::AppLocalizations;

namespace core {
namespace {

struct LimitText {
  QStringView metricKey;
  QString (*text)(const AppLocalizations& texts, int limit, int requested);
};

constexpr LimitText limitTexts[] = {
    {u"tenant.meetings.concurrent.max",
     [](const auto& t, int limit, int) { return t.planLimit_concurrentMeetings(limit); }},
    {u"meeting.participants.max",
     [](const auto& t, int limit, int) { return t.planLimit_participants(limit); }},
    // What is asked for is one more than what is in use.
    {u"recording.storage.gb",
     [](const auto& t, int limit, int requested) {
       return t.planLimit_storage(requested - 1, limit);
     }},
    {u"tenant.hosts.max", [](const auto& t, int limit, int) { return t.planLimit_hosts(limit); }},
    {u"meeting.cohosts.max",
     [](const auto& t, int limit, int) { return t.planLimit_coHosts(limit); }},
};

}  // namespace

QString planLimitMessage(const AppLocalizations& texts, const PlanLimitRefusal& refusal) {
  if (refusal.limit >= 0)
    for (const auto& row : limitTexts)
      if (row.metricKey == refusal.metricKey)
        return row.text(texts, static_cast<int>(refusal.limit),
                        static_cast<int>(refusal.requested));
  return refusal.message;
}

QString apiErrorText(const AppLocalizations& texts, const std::exception& error) {
  if (const auto* failure = dynamic_cast<const ApiException*>(&error); failure && failure->data) {
    if (const auto refusal = PlanLimitRefusal::fromResponse(*failure->data))
      return planLimitMessage(texts, *refusal);
    if (const auto message = wordsUnder(*failure->data, "message")) return *message;
  }
  if (causeOf<Unworded>(error)) return texts.home_actionFailed();
  return apiErrorText(texts, QString::fromUtf8(error.what()));
}

QString apiErrorText(const AppLocalizations& texts, QString text) {
  static const QRegularExpression prefix(uR"(^Exception:\s*)"_s);
  text.remove(prefix);
  const auto refusal = PlanLimitRefusal::tryParse(text);
  if (refusal) return planLimitMessage(texts, *refusal);
  return texts.localeName() == u"en" ? text : translated(texts, text).value_or(text);
}

QString apiErrorText(const AppLocalizations& texts, const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& known) {
    return apiErrorText(texts, known);
  } catch (...) {
    return kit::currentErrorText();
  }
}

QMap<QString, QString> fieldErrors(const std::exception_ptr& error) {
  const auto* failure = causeOf<ApiException>(error);
  const auto* errors = failure && failure->data ? kit::member(*failure->data, "errors") : nullptr;
  QMap<QString, QString> texts;
  if (!errors || !errors->is_object()) return texts;
  for (const auto& [name, value] : errors->items()) {
    const QString text = textOf(value);
    if (!text.trimmed().isEmpty()) texts[QString::fromStdString(name)] = text;
  }
  return texts;
}

}  // namespace core

#include "data/repositories/refusals.h"

#include <algorithm>

#include "core/errors/plan_limit_refusal.h"
#include "kit/log.h"

using namespace Qt::StringLiterals;

namespace data {

std::optional<QString> serviceText(const core::ApiException& error) {
  if (!error.data) return std::nullopt;
  if (error.data->is_string()) {
    const auto text = error.data->get<QString>().trimmed();
    return text.isEmpty() || isPage(error) ? std::nullopt : std::optional(text);
  }
  for (const auto* key : {"message", "error", "details"})
    if (const auto text = core::wordsUnder(*error.data, key)) return text;
  return std::nullopt;
}

bool isPage(const core::ApiException& error) {
  return error.data && error.data->is_string() &&
         error.data->get<QString>().trimmed().startsWith(u'<');
}

QString refusalText(const core::ApiException& error, std::span<const StatusText> texts,
                    const char* otherwise) {
  if (!error.statusCode) return error.message();
  if (*error.statusCode == 402) {
    const auto limit = core::PlanLimitRefusal::fromResponse(error.data.value_or(kit::Json()));
    if (limit) return limit->encode();
  }
  const auto found = std::ranges::find(texts, *error.statusCode, &StatusText::status);
  const auto own =
      found == texts.end() ? QString::fromUtf8(otherwise) : core::textOf(found->trouble);
  return found != texts.end() && found->always ? own : serviceText(error).value_or(own);
}

QString unexpectedErrorText() {
  try {
    throw;
  } catch (const Failure& failure) {
    return u"Exception: "_s + failure.text();
  } catch (...) {
    return kit::currentErrorText();
  }
}

}  // namespace data

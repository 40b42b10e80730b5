// What a refused call means to the user: repositories turn every refusal into a text or a code.
#pragma once

#include <span>

#include <QList>

#include "core/errors/api_exception.h"
#include "core/errors/cause.h"
#include "core/errors/trouble.h"
#include "data/failure.h"
#include "kit/task.h"

namespace data {

// The text for a status; the service's own text goes first unless this one always holds.
struct StatusText {
  int status;
  core::Trouble trouble;
  bool always = false;
};

// What the service says about a refusal, if anything.
std::optional<QString> serviceText(const core::ApiException& error);
// A page comes from something between us and the service.
bool isPage(const core::ApiException& error);

// The text that stands for a refusal. A plan's limit gives the text form of PlanLimitRefusal.
QString refusalText(const core::ApiException& error, std::span<const StatusText> texts,
                    const char* otherwise);

// For "Unexpected error while …": the text of the error being handled, with the kind of a plain
// one.
QString unexpectedErrorText();

// An empty list in place of some refusals.
template <typename T>
kit::Task<QList<T>> emptyOn(QList<int> statuses, kit::Task<QList<T>> call) {
  try {
    co_return co_await call;
  } catch (const std::exception& error) {
    const auto* const refusal = core::causeOf<core::ApiException>(error);
    if (!refusal || !refusal->statusCode || !statuses.contains(*refusal->statusCode)) throw;
  }
  co_return QList<T>();
}

}  // namespace data

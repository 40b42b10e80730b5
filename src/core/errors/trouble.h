// What the program itself says of a call to the service that failed. Errors carry it in English,
// for the log and wherever only a text travels; people read it in their language.
#pragma once

#include <optional>

#include "l10n/app_localizations.h"

namespace core {

enum class Trouble {
  offline,
  timeout,
  notSecure,
  proxyWantsPassword,
  proxySilent,
  answerTooLong,
  sentAstray,
  fileGone,
  cancelled,
  unexpected,
  server,
  signedOut,
  notInPlan,
  notAllowed,
  notFound,
  changedMeanwhile,
  badRequest,
  badInput,
};

QString textOf(Trouble trouble);

// The text in the catalogue's language; none when it is not the program's own.
std::optional<QString> translated(const l10n::AppLocalizations& texts, const QString& text);

}  // namespace core

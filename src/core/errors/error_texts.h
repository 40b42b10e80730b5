// What people read when something has failed.
#pragma once

#include <exception>

#include <QMap>

#include "core/errors/plan_limit_refusal.h"
#include "l10n/app_localizations.h"

namespace core {

// The refusal in the catalogue's language, with the plan's numbers.
QString planLimitMessage(const l10n::AppLocalizations& texts, const PlanLimitRefusal& refusal);

// The text for any error that a call to the service can end in.
QString apiErrorText(const l10n::AppLocalizations& texts, const std::exception& error);
QString apiErrorText(const l10n::AppLocalizations& texts, const std::exception_ptr& error);
// The same where only the error's own text is left.
QString apiErrorText(const l10n::AppLocalizations& texts, QString text);

// What the service has against single fields of what it was sent, by their names.
QMap<QString, QString> fieldErrors(const std::exception_ptr& error);

}  // namespace core

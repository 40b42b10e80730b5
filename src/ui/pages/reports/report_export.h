// Reports as files, and the way both reports write times.
#pragma once

#include <optional>

#include "kit/instant.h"
#include "kit/task.h"

namespace ui {

QString dayText(const std::optional<kit::Instant>& time);
QString clockText(const std::optional<kit::Instant>& time);

// Saves what comes in the downloads folder; says where, or that it did not work.
kit::Task<> exportReport(kit::Task<QString> csv, QString fileName);

}  // namespace ui

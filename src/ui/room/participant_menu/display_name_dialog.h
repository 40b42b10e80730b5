// Asks the user what the others in the meeting shall call him.
#pragma once

#include <QString>

#include "kit/task.h"

namespace ui {

// Empty when the question was closed.
kit::Task<QString> askDisplayName(QString current);

}  // namespace ui

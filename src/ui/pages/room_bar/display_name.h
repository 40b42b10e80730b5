// The name that the others in the meeting see.
#pragma once

#include "kit/state/container.h"
#include "kit/task.h"

namespace ui {

QString currentDisplayName(const kit::Container& values);

// A guest is called so in later meetings, too. Throws when the service refuses.
kit::Task<> changeDisplayName(const kit::Container& values, QString name);

}  // namespace ui

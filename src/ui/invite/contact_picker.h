// Asks whom to invite: contacts that are ticked, and addresses that are typed.
#pragma once

#include <optional>

#include "kit/task.h"
#include "ui/invite/invitee.h"

namespace ui {

// In the order in which they were chosen; none when it was cancelled. Those with the given
// addresses are chosen already.
kit::Task<std::optional<QList<Invitee>>> showContactPickerSheet(QStringList addresses = {});

}  // namespace ui

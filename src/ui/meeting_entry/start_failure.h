// Tells why a meeting could not be started.
#pragma once

#include <QString>

namespace ui {

// A limit of the customer's plan has a dialog, everything else a toast.
void showStartFailure(QString text);

}  // namespace ui

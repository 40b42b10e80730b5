// Tells why a meeting could not be started.
#pragma once

#include <QString>

namespace ui {

// A limit of the customer's plan has a dialog, everything else a toast, which says `otherwise` if
// that is given.
void showStartFailure(QString text, const QString& otherwise = {});

}  // namespace ui

// Sizes of files with the units that the chosen language has. For the main thread.
#pragma once

#include <QString>

namespace l10n {

// "1.5 KB" is "1.5 КБ" in Russian.
QString sizeText(const QString& size);

}  // namespace l10n

// Tables as text, for spreadsheet programs.
#pragma once

#include <QString>

namespace core {

// Cells that a spreadsheet program would run as formulas become text: what others typed, such as a
// meeting's title, stands in them. Numbers stay numbers.
QString withoutFormulas(const QString& csv);

}  // namespace core

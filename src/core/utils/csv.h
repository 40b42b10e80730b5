// Tables as text, for spreadsheet programs.
#pragma once

#include <QString>

namespace core {

// As spreadsheet programs read it well. Cells that they would run as formulas become text: what
// others typed, such as a meeting's title, stands in them. Numbers stay numbers. The mark at the
// beginning tells them that the letters are in UTF-8.
QString forSpreadsheets(const QString& csv);

}  // namespace core

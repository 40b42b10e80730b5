// The texts of all languages as they lie in the program: constant, nothing is built at start.
#pragma once

#include <QtGlobal>

namespace l10n {

struct LanguageTable {
  const char* code;
  const char16_t* texts;   // every text followed by a zero
  const quint32* offsets;  // where each slot's text starts, and the end of the last one
};

constexpr int languageCount = 7;
extern const LanguageTable languageTables[languageCount];

}  // namespace l10n

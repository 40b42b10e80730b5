#include "ui/pickers/duration_choice.h"

#include <algorithm>

#include "l10n/dates.h"
#include "l10n/localization.h"

namespace ui {

DurationChoice::DurationChoice(QObject* parent) : QObject(parent) {
  connect(&l10n::Localization::instance(), &l10n::Localization::changed, this,
          &DurationChoice::changed);
}

QString DurationChoice::words() const {
  return l10n::durationInWords(std::chrono::minutes(minutes_));
}
QString DurationChoice::brief() const {
  return l10n::durationInShort(std::chrono::minutes(minutes_));
}

int DurationChoice::allowed(int minutes, int longest) {
  return std::min(std::max(minutes, 5), longest);
}

}  // namespace ui

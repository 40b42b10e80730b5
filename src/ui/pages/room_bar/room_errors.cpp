#include "room_errors.h"

#include <algorithm>

#include "kit/tasks.h"
#include "l10n/localization.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

struct Cause {
  QStringList words;
  QString (l10n::AppLocalizations::*text)() const;
};

// The first that fits counts.
const QList<Cause>& causes() {
  using Texts = l10n::AppLocalizations;
  static const QList<Cause> all{
      {{u"notreadable"_s, u"could not start"_s, u"in use"_s}, &Texts::room_deviceInUse},
      {{u"notallowed"_s, u"permission"_s, u"denied"_s}, &Texts::room_devicePermissionDenied},
      {{u"notfound"_s, u"requested device"_s, u"no such"_s}, &Texts::room_deviceNotFound}};
  return all;
}

QString wordsOf(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& failure) {
    return QString::fromUtf8(failure.what()).toLower();
  } catch (...) {
    return {};
  }
}

}  // namespace

QString roomErrorText(const std::exception_ptr& error, const QString& fallback) {
  const QString words = wordsOf(error);
  for (const auto& cause : causes())
    if (std::ranges::any_of(cause.words, [&](const QString& word) { return words.contains(word); }))
      return (l10n::texts().*cause.text)();
  return fallback;
}

}  // namespace ui

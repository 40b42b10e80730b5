#include "report_export.h"

#include "core/utils/csv.h"
#include "l10n/dates.h"
#include "l10n/localization.h"
#include "platform/file_hand_over.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

QString dayText(const std::optional<kit::Instant>& time) {
  return time ? l10n::dateText(*time, u"yMMMd"_s) : u"—"_s;
}
QString clockText(const std::optional<kit::Instant>& time) {
  return time ? l10n::dateText(*time, u"jm"_s) : QString();
}

kit::Task<> exportReport(kit::Task<QString> csv, QString fileName) {
  QString path;
  try {
    const QString text = co_await csv;
    path = platform::exportTextFile(core::forSpreadsheets(text), fileName);
  } catch (const std::exception&) {
    // Whatever went wrong, the user can only try again.
  }
  if (path.isEmpty())
    showAppToast(l10n::texts().report_exportFailed());
  else
    showSavedToast(path);
}

}  // namespace ui

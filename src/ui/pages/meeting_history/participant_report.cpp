#include "participant_report.h"

#include <QUrl>

#include "ui/widgets/modals.h"

using namespace Qt::StringLiterals;

namespace ui {

void showParticipantReportDialog(const QString& meetingUuid, std::optional<std::int64_t> sessionId,
                                 const std::optional<QString>& title) {
  Modals::instance().show(
      QUrl(u"qrc:/qt-project.org/imports/Palvora/Pages/Reports/ParticipantReportDialog.qml"_s),
      {{u"meetingId"_s, meetingUuid},
       {u"sessionId"_s, sessionId ? QVariant(QString::number(*sessionId)) : QVariant()},
       {u"reportTitle"_s, title.value_or(QString())}});
}

}  // namespace ui

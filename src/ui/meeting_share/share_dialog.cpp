#include "ui/meeting_share/share_dialog.h"

#include <QUrl>

#include "l10n/localization.h"
#include "providers/joining/room_values.h"
#include "providers/meetings/meeting_details.h"
#include "ui/widgets/modals.h"

using namespace Qt::StringLiterals;

namespace ui {

void showShareMeetingDialog(const SharedMeeting& shared) {
  const QUrl dialog(u"qrc:/qt-project.org/imports/Palvora/MeetingShare/ShareDialog.qml"_s);
  Modals::instance().show(dialog, {{u"shared"_s, QVariant::fromValue(shared)}});
}

void showShareMeetingDialog(const kit::Container& values, const QString& liveMeetingId) {
  const auto details = values.read(providers::meetingDetailsNotifierProvider(liveMeetingId));
  showShareMeetingDialog(
      {.meeting = meetingOf(details),
       .meetingId = liveMeetingId,
       .title = l10n::texts().room_untitledMeeting(),
       .password = values.read(providers::guestMeetingPasswordProvider).value_or(QString()),
       .liveMeetingId = liveMeetingId});
}

}  // namespace ui

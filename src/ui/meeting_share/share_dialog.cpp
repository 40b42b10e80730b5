#include "ui/meeting_share/share_dialog.h"

#include <QUrl>

#include "ui/widgets/modals.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

void show(const QVariantMap& inputs) {
  const QUrl dialog(u"qrc:/qt-project.org/imports/Palvora/MeetingShare/ShareDialog.qml"_s);
  Modals::instance().show(dialog, inputs);
}

}  // namespace

void showShareMeetingDialog(const data::MeetingModel& meeting) {
  show({{u"meeting"_s, QVariant::fromValue(meeting)}});
}

void showShareMeetingDialog(const QString& openMeetingId) {
  show({{u"openMeetingId"_s, openMeetingId}});
}

}  // namespace ui

#include "invitation.h"

#include <QClipboard>
#include <QGuiApplication>

#include "core/utils/deep_link_utils.h"
#include "l10n/localization.h"
#include "providers/meetings/meeting_details.h"
#include "ui/widgets/toasts.h"

namespace ui {

void copyInviteLink(const kit::Container& values, const QString& meetingId) {
  const auto meeting = values.read(providers::meetingDetailsNotifierProvider(meetingId)).meeting();
  QString id = meetingId, passcode;
  if (meeting) {
    if (const QString known = meeting->publicJoinId(); !known.isEmpty()) id = known;
    if (meeting->isPasswordProtected) passcode = meeting->meetingPassword.value_or(QString());
  }
  QGuiApplication::clipboard()->setText(core::DeepLinkUtils::buildWebJoinLink(id, passcode));
  showAppToast(l10n::texts().commonCopied());
}

}  // namespace ui

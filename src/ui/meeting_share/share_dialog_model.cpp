#include "ui/meeting_share/share_dialog_model.h"

#include <QClipboard>
#include <QGuiApplication>

#include "providers/app/server_config_provider.h"
#include "providers/meetings/meeting_details.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

void ShareDialogModel::start() {
  const auto again = [this](const auto&) { look(); };
  if (!shared_.liveMeetingId.isEmpty())
    follow(providers::meetingDetailsNotifierProvider(shared_.liveMeetingId), again);
  follow(providers::dialInNumbersProvider, again);
}

void ShareDialogModel::look() {
  if (const auto next = describe(); std::exchange(invitation_, next) != next) Q_EMIT changed();
}

Invitation ShareDialogModel::describe() const {
  auto meeting = shared_.meeting;
  if (!shared_.liveMeetingId.isEmpty()) {
    const auto live =
        container().read(providers::meetingDetailsNotifierProvider(shared_.liveMeetingId));
    if (live.hasData()) meeting = live.data()->meeting;
  }
  Invitation invitation;
  if (meeting)
    invitation = invitationTo(*meeting, container().read(providers::dialInNumbersProvider));
  if (invitation.meetingId.isEmpty()) invitation.meetingId = shared_.meetingId;
  if (invitation.title.isEmpty()) invitation.title = shared_.title;
  if (!shared_.password.isEmpty()) invitation.passcode = shared_.password;
  return invitation;
}

QVariantList ShareDialogModel::fields() const {
  const auto texts = l10n::texts();
  auto fields = invitationFields(texts, invitation_);
  fields += InvitationField{texts.qr_joinLinkLabel(), joinLink()};
  QVariantList rows;
  for (const auto& [label, value] : fields)
    rows += QVariantMap{{u"label"_s, label}, {u"value"_s, value}};
  return rows;
}

void ShareDialogModel::copy(const QString& value) { QGuiApplication::clipboard()->setText(value); }

// Linux desktops have no facility that takes a text to share: people paste it where they like.
void ShareDialogModel::share() {
  const auto texts = l10n::texts();
  copy(buildMeetingShareText(texts, invitation_));
  showAppToast(texts.meeting_inviteCopied());
}

}  // namespace ui

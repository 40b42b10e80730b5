#include "ui/meeting_share/share_dialog_model.h"

#include "providers/app/server_config_provider.h"
#include "providers/joining/join_values.h"
#include "providers/meetings/meeting_details.h"
#include "ui/widgets/clipboard.h"

using namespace Qt::StringLiterals;

namespace ui {

void ShareDialogModel::start() {
  const auto again = [this](const auto&) { look(); };
  if (!openMeetingId_.isEmpty()) {
    follow(providers::meetingDetailsNotifierProvider(openMeetingId_), again);
    follow(providers::joinValuesProvider(openMeetingId_), again);
  }
  follow(providers::dialInNumbersProvider, again);
}

void ShareDialogModel::look() {
  if (const auto next = describe(); std::exchange(invitation_, next) != next) Q_EMIT changed();
}

Invitation ShareDialogModel::describe() const {
  if (openMeetingId_.isEmpty())
    return invitationTo(meeting_.value<data::MeetingModel>(),
                        container().read(providers::dialInNumbersProvider));
  auto invitation = invitationToOpenMeeting(container(), openMeetingId_);
  if (invitation.title.isEmpty()) invitation.title = l10n::texts().room_untitledMeeting();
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

void ShareDialogModel::copy(const QString& value) { copyToClipboard(value); }

// Linux desktops have no facility that takes a text to share: people paste it where they like.
void ShareDialogModel::share() {
  const auto texts = l10n::texts();
  copyToClipboard(buildMeetingShareText(texts, invitation_), texts.meeting_inviteCopied());
}

}  // namespace ui

#include "meeting_info_model.h"

#include "l10n/localization.h"
#include "providers/app/server_config_provider.h"
#include "providers/joining/join_values.h"
#include "providers/meetings/meeting_details.h"
#include "ui/widgets/clipboard.h"

using namespace Qt::StringLiterals;

namespace ui {

void MeetingInfoModel::start() {
  const auto again = [this](const auto&) { look(); };
  const auto details = providers::meetingDetailsNotifierProvider(meetingId_);
  const bool known = container().read(details).hasData();
  follow(details, again);
  follow(providers::dialInNumbersProvider, again);
  follow(providers::joinValuesProvider(meetingId_), again);
  // What is loaded may be old; what is not loads by itself.
  if (known) container().holder(details)->loadMeetingDetails().detach();
}

void MeetingInfoModel::look() {
  const auto meeting =
      meetingOf(container().read(providers::meetingDetailsNotifierProvider(meetingId_)));
  invitation_ = invitationToOpenMeeting(container(), meetingId_);
  host_ = meeting ? meeting->hostFullName().trimmed() : QString();
  Q_EMIT changed();
}

QString MeetingInfoModel::title() const {
  const QString title = invitation_.title.trimmed();
  return title.isEmpty() ? l10n::texts().room_meetingInfo() : title;
}

QVariantList MeetingInfoModel::fields() const {
  const auto texts = l10n::texts();
  QVariantList fields;
  const auto add = [&](const QString& label, const QString& value, bool isLink = false) {
    if (!value.isEmpty())
      fields += QVariantMap{{u"label"_s, label}, {u"value"_s, value}, {u"isLink"_s, isLink}};
  };
  add(texts.room_meetingId(), invitation_.meetingId);
  add(texts.pmi_passcode(), invitation_.passcode);
  for (const QString& number : invitation_.dialInNumbers) add(texts.meeting_dialIn(), number);
  if (!invitation_.dialInPin.isEmpty()) add(texts.meeting_phonePin(), invitation_.dialInPin + u'#');
  add(texts.room_inviteLink(), invitation_.joinLink(), true);
  add(texts.report_colHost(), host_);
  return fields;
}

void MeetingInfoModel::copyLink() const {
  copyToClipboard(invitation_.joinLink(), l10n::texts().meeting_joinLinkCopied());
}

void MeetingInfoModel::copyAll() const {
  QStringList lines{title()};
  for (const auto& field : fields()) {
    const auto line = field.toMap();
    lines += line[u"label"_s].toString() + u": "_s + line[u"value"_s].toString();
  }
  copyToClipboard(lines.join(u'\n'), l10n::texts().room_infoCopied());
}

}  // namespace ui

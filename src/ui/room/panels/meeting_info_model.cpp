#include "meeting_info_model.h"

#include <QClipboard>
#include <QGuiApplication>

#include "l10n/localization.h"
#include "providers/app/server_config_provider.h"
#include "providers/joining/room_values.h"
#include "providers/meetings/meeting_details.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

void MeetingInfoModel::start() {
  const auto again = [this](const auto&) { look(); };
  const auto details = providers::meetingDetailsNotifierProvider(meetingId_);
  const bool known = container().read(details).hasData();
  follow(details, again);
  follow(providers::dialInNumbersProvider, again);
  follow(providers::guestMeetingPasswordProvider, again);
  // What is loaded may be old; what is not loads by itself.
  if (known) container().holder(details)->loadMeetingDetails().detach();
}

void MeetingInfoModel::look() {
  facts_ = meetingFacts(container(), meetingId_);
  Q_EMIT changed();
}

QVariantList MeetingInfoModel::fields() const {
  const auto texts = l10n::texts();
  QVariantList fields;
  const auto add = [&](const QString& label, const QString& value, bool isLink = false) {
    if (!value.isEmpty())
      fields += QVariantMap{{u"label"_s, label}, {u"value"_s, value}, {u"isLink"_s, isLink}};
  };
  add(texts.room_meetingId(), facts_.id);
  add(texts.pmi_passcode(), facts_.passcode);
  for (const QString& number : facts_.phoneNumbers) add(texts.meeting_dialIn(), number);
  if (!facts_.phonePin.isEmpty()) add(texts.meeting_phonePin(), facts_.phonePin + u'#');
  add(texts.room_inviteLink(), facts_.inviteLink, true);
  add(texts.report_colHost(), facts_.host);
  return fields;
}

void MeetingInfoModel::copyLink() const {
  QGuiApplication::clipboard()->setText(facts_.inviteLink);
  showAppToast(l10n::texts().meeting_joinLinkCopied());
}

void MeetingInfoModel::copyAll() const {
  QGuiApplication::clipboard()->setText(facts_.toText());
  showAppToast(l10n::texts().room_infoCopied());
}

}  // namespace ui

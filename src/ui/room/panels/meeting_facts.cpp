#include "meeting_facts.h"

#include "core/utils/deep_link_utils.h"
#include "l10n/localization.h"
#include "providers/app/server_config_provider.h"
#include "providers/joining/room_values.h"
#include "providers/meetings/meeting_details.h"

using namespace Qt::StringLiterals;

namespace ui {

MeetingFacts meetingFacts(const kit::state::Reader& values, const QString& meetingId) {
  const auto meeting = meetingOf(values.read(providers::meetingDetailsNotifierProvider(meetingId)));
  MeetingFacts facts{.id = meetingId};
  if (meeting) {
    facts.title = meeting->title.trimmed();
    facts.id = meeting->publicJoinId();
    facts.host = meeting->hostFullName().trimmed();
    if (meeting->isPasswordProtected) facts.passcode = meeting->meetingPassword.value_or(QString());
    if (meeting->dialInEnabled) facts.phonePin = meeting->dialInPin.value_or(QString());
  }
  if (facts.title.isEmpty()) facts.title = l10n::texts().room_meetingInfo();
  if (facts.passcode.isEmpty())
    facts.passcode = values.read(providers::guestMeetingPasswordProvider).value_or(QString());
  if (!facts.phonePin.isEmpty()) facts.phoneNumbers = values.read(providers::dialInNumbersProvider);
  if (facts.phoneNumbers.isEmpty()) facts.phonePin.clear();
  facts.inviteLink = core::DeepLinkUtils::buildWebJoinLink(facts.id, facts.passcode);
  return facts;
}

QString MeetingFacts::toText() const {
  const auto texts = l10n::texts();
  QStringList lines{title};
  const auto add = [&](const QString& label, const QString& value, const QString& end = {}) {
    if (!value.isEmpty()) lines += label + u": "_s + value + end;
  };
  add(texts.room_meetingId(), id);
  add(texts.pmi_passcode(), passcode);
  for (const QString& number : phoneNumbers) add(texts.meeting_dialIn(), number);
  add(texts.meeting_phonePin(), phonePin, u"#"_s);
  add(texts.room_inviteLink(), inviteLink);
  add(texts.report_colHost(), host);
  return lines.join(u'\n').trimmed();
}

}  // namespace ui

#include "meeting_details_model.h"

#include "core/errors/error_texts.h"
#include "core/utils/server_time.h"
#include "l10n/dates.h"
#include "meeting_facts_list.h"
#include "providers/account/auth_notifier.h"
#include "providers/account/plan_limits.h"
#include "providers/app/server_config_provider.h"
#include "providers/meetings/meeting_order.h"
#include "providers/meetings/personal_room.h"
#include "ui/meeting_entry/open_pre_meeting.h"
#include "ui/meeting_share/phone_pin.h"
#include "ui/meeting_share/share_dialog.h"
#include "ui/meeting_share/start_text.h"
#include "ui/personal_room/personal_room_settings.h"
#include "ui/widgets/modals.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

void MeetingDetailsModel::start() {
  actions_.startWith(container());
  connect(&actions_, &HomeActions::deleted, this, &MeetingDetailsModel::gone);
  follow(providers::meetingDetailsNotifierProvider(meetingId_), [this](const auto& details) {
    tellFailedReload(state_, details);
    state_ = details;
    if (const auto known = meetingOf(details)) meeting_ = known;
    Q_EMIT changed();
  });
  const auto again = [this](const auto&) { Q_EMIT changed(); };
  follow(providers::authNotifierProvider, again);
  follow(providers::waitingRoomUiEnabledProvider, again);
  follow(providers::dialInNumbersProvider, again);
}

// --- What it shows ---

bool MeetingDetailsModel::isHost() const {
  const auto user = container().read(providers::authNotifierProvider).user();
  return meeting_ && user && meeting_->isHost(user->id);
}
bool MeetingDetailsModel::isScheduled() const {
  return meeting_ && meeting_->status == data::MeetingStatus::scheduled;
}
bool MeetingDetailsModel::isRunning() const {
  return meeting_ && meeting_->status == data::MeetingStatus::started;
}
bool MeetingDetailsModel::expired() const {
  return isScheduled() &&
         meeting_->isExpired(core::serverNow(*container().read(kit::clockProvider)));
}
bool MeetingDetailsModel::canJoin() const {
  return isRunning() || (isScheduled() && !isHost() && !expired());
}
bool MeetingDetailsModel::canShare() const {
  return meeting_ && meeting_->status != data::MeetingStatus::ended;
}

QString MeetingDetailsModel::description() const {
  return meeting_ ? meeting_->description.value_or(QString()) : QString();
}

QString MeetingDetailsModel::when() const {
  if (!meeting_) return {};
  const auto end = meeting_->effectiveEnd();
  const QString text = startText(*meeting_, u"MMM d, y, h:mm a"_s);
  return end ? text + u" - "_s + l10n::dateText(*end, u"h:mm a"_s) : text;
}

QString MeetingDetailsModel::statusText() const {
  return meeting_ ? statusSignOf(*meeting_).text : QString();
}
QString MeetingDetailsModel::statusIcon() const {
  return meeting_ ? statusSignOf(*meeting_).icon : QString();
}
QString MeetingDetailsModel::statusTone() const {
  return meeting_ ? statusSignOf(*meeting_).tone : QString();
}

Invitation MeetingDetailsModel::invitation() const {
  return meeting_ ? invitationTo(*meeting_, container().read(providers::dialInNumbersProvider))
                  : Invitation();
}

QVariantList MeetingDetailsModel::facts() const {
  return meeting_ ? factsOf(*meeting_, invitation()) : QVariantList();
}

QVariantList MeetingDetailsModel::briefFacts() const {
  if (!meeting_) return {};
  const auto invited = state_.data()->participants;
  const auto people =
      invited.isEmpty() && meeting_->participants ? *meeting_->participants : invited;
  return briefFactsOf(*meeting_, static_cast<int>(people.size()));
}

QVariantList MeetingDetailsModel::settings() const {
  return meeting_ ? settingsOf(*meeting_, container().read(providers::waitingRoomUiEnabledProvider))
                  : QVariantList();
}

QVariantMap MeetingDetailsModel::denseFacts() const {
  if (!meeting_) return {};
  const auto [first, second, last] = factColumnsOf(*meeting_, invitation(), isHost());
  return {{u"first"_s, first},
          {u"second"_s, second},
          {u"last"_s, last},
          {u"settings"_s, settingsOf(*meeting_, true)}};
}

void MeetingDetailsModel::reload() {
  kit::spawn(container()
                 .holder(providers::meetingDetailsNotifierProvider(meetingId_))
                 ->loadMeetingDetails(),
             u"[meeting] reading the details"_s);
}

// --- In, out and away ---

void MeetingDetailsModel::join() { openPreMeeting(container(), meetingId_); }

void MeetingDetailsModel::begin() {
  if (meeting_) actions_.startMeeting(*meeting_);
}

void MeetingDetailsModel::end() { kit::spawn(askAndEnd(), u"[meeting] ending it"_s); }

kit::Task<> MeetingDetailsModel::askAndEnd() {
  const auto open = life();
  const auto texts = l10n::texts();
  const auto answer =
      co_await kit::arrival(showAppConfirm(texts.meeting_endMeeting(), texts.meeting_endConfirm(),
                                           texts.meeting_endMeeting(), AppModalKind::Destructive));
  if (!open || busy_ || !answer || !answer->value_or(false)) co_return;
  busy_ = true;
  Q_EMIT changed();
  auto& values = container();
  const auto details = providers::meetingDetailsNotifierProvider(meetingId_);
  const auto kept = values.keep(details);
  const bool ended = co_await values.holder(details)->stopMeeting();
  const auto refusal = values.read(details).error();
  showAppToast(ended     ? l10n::texts().meeting_ended()
               : refusal ? core::apiErrorText(l10n::texts(), refusal)
                         : l10n::texts().home_actionFailed());
  if (!open) co_return;
  busy_ = false;
  Q_EMIT changed();
}

void MeetingDetailsModel::edit() {
  if (meeting_ && meeting_->isPersonal)
    kit::spawn(editPersonalRoom(), u"[meeting] editing the own room"_s);
  else
    actions_.editMeeting(meetingId_);
}

kit::Task<> MeetingDetailsModel::editPersonalRoom() {
  const auto open = life();
  const QString saved = co_await showPersonalRoomSettings(container());
  if (!open) co_return;
  // The number changes first: it counts also when the rest was refused and given up.
  const QString number =
      saved.isEmpty() ? container().read(providers::personalMeetingIdProvider) : saved;
  if (number.isEmpty() || number == meetingId_)
    reload();
  else
    Q_EMIT moved(number);
}

void MeetingDetailsModel::remove() { actions_.deleteMeeting(meetingId_); }

QString MeetingDetailsModel::errorText() const {
  return state_.hasError() ? core::apiErrorText(l10n::texts(), state_.error()) : QString();
}

// --- How others get in ---

void MeetingDetailsModel::copy(const QString& value, const QString& message) {
  actions_.copyText(value, message);
}

void MeetingDetailsModel::copyLink() {
  copy(invitation().joinLink(), l10n::texts().meeting_joinLinkCopied());
}

QString MeetingDetailsModel::invitationText() const {
  return buildMeetingShareText(l10n::texts(), invitation());
}

void MeetingDetailsModel::copyInvitation() {
  copy(invitationText(), l10n::texts().meeting_inviteCopied());
}

void MeetingDetailsModel::sendInvitation() {
  actions_.sendText(title(), invitationText(), l10n::texts().meeting_inviteCopied());
}

void MeetingDetailsModel::showCode() {
  if (meeting_) showShareMeetingDialog(*meeting_);
}

void MeetingDetailsModel::renewPhonePin() {
  if (meeting_) kit::spawn(renewPin(), u"[meeting] replacing the phone PIN"_s);
}

kit::Task<> MeetingDetailsModel::renewPin() {
  const auto open = life();
  const bool renewed = co_await confirmAndRegenerateDialInPin(container(), *meeting_);
  if (open && renewed) reload();
}

}  // namespace ui

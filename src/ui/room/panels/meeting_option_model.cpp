#include "meeting_option_model.h"

#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/account/plan_limits.h"
#include "providers/app/server_config_provider.h"
#include "providers/meetings/meeting_details.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using Texts = l10n::AppLocalizations;

struct Option {
  bool data::MeetingDetails::*value;
  QString (Texts::*text)() const;
  QString (Texts::*description)() const;
};

enum { waitingRoom, dialIn, unmute, video, screenShare };
constexpr Option options[] = {
    {&data::MeetingDetails::waitingRoomEnabled, &Texts::room_enableWaitingRoom,
     &Texts::room_enableWaitingRoomDesc},
    {&data::MeetingDetails::dialInEnabled, &Texts::room_allowDialIn, &Texts::room_allowDialInDesc},
    {&data::MeetingDetails::participantAudioOn, &Texts::room_allowUnmute,
     &Texts::room_allowUnmuteDesc},
    {&data::MeetingDetails::participantVideoOn, &Texts::room_allowStartVideo,
     &Texts::room_allowStartVideoDesc},
    {&data::MeetingDetails::participantScreenShareOn, &Texts::room_allowScreenShare,
     &Texts::room_allowScreenShareDesc}};

// The service takes a meeting as a whole.
data::MeetingUpdateRequest requestFor(const data::MeetingModel& meeting) {
  return {.title = meeting.title,
          .description = meeting.description,
          .scheduledStartTime = meeting.scheduledStartTime,
          .scheduledEndTime = meeting.scheduledEndTime,
          .maxParticipants = meeting.maxParticipants,
          .isPasswordProtected = meeting.isPasswordProtected,
          .meetingPassword = meeting.meetingPassword,
          .waitingRoomEnabled = meeting.waitingRoomEnabled,
          .dialInEnabled = meeting.dialInEnabled,
          .recordingEnabled = meeting.recordingEnabled,
          .participantAudioOn = meeting.participantAudioOn,
          .hostVideoOn = meeting.hostVideoOn,
          .participantVideoOn = meeting.participantVideoOn,
          .participantScreenShareOn = meeting.participantScreenShareOn};
}

}  // namespace

void MeetingOptionModel::start() {
  const auto again = [this](const auto&) { Q_EMIT changed(); };
  connect(&l10n::Localization::instance(), &l10n::Localization::changed, this,
          &MeetingOptionModel::changed);
  follow(providers::meetingDetailsNotifierProvider(meetingId_), [this](const auto& details) {
    if (details.hasData()) meeting_ = details.data()->meeting;
    Q_EMIT changed();
  });
  follow(providers::waitingRoomUiEnabledProvider, again);
  follow(providers::planAllowsDialInProvider, again);
  follow(providers::dialInNumbersProvider, again);
}

QString MeetingOptionModel::title() const {
  const QString title = meeting_ ? meeting_->title.trimmed() : QString();
  return title.isEmpty() ? l10n::texts().room_meetingOption() : title;
}

bool MeetingOptionModel::hasFailed() const {
  const auto details = container().read(providers::meetingDetailsNotifierProvider(meetingId_));
  return !meeting_ && details.hasError() && !details.isLoading();
}

void MeetingOptionModel::loadAgain() {
  container()
      .holder(providers::meetingDetailsNotifierProvider(meetingId_))
      ->loadMeetingDetails()
      .detach();
}

QVariantMap MeetingOptionModel::row(int option) const {
  const auto texts = l10n::texts();
  return {{u"option"_s, option},
          {u"text"_s, (texts.*options[option].text)()},
          {u"description"_s, (texts.*options[option].description)()},
          {u"value"_s, meeting_ && *meeting_.*options[option].value},
          {u"busy"_s, changing_ == option}};
}

QVariantList MeetingOptionModel::doors() const {
  QVariantList rows;
  if (container().read(providers::waitingRoomUiEnabledProvider)) rows += row(waitingRoom);
  if (container().read(providers::planAllowsDialInProvider) &&
      !container().read(providers::dialInNumbersProvider).isEmpty())
    rows += row(dialIn);
  return rows;
}

QVariantList MeetingOptionModel::permissions() const {
  return {row(unmute), row(video), row(screenShare)};
}

void MeetingOptionModel::toggle(int option) {
  if (changing_ || !meeting_) return;
  auto next = *meeting_;
  next.*options[option].value = !(next.*options[option].value);
  kit::spawn(change(option, next), u"[room] changing an option"_s);
}

kit::Task<> MeetingOptionModel::change(int option, data::MeetingModel meeting) {
  const auto open = life();
  changing_ = option;
  Q_EMIT changed();
  const auto details = container().holder(providers::meetingDetailsNotifierProvider(meetingId_));
  const bool done = co_await details->updateMeeting(requestFor(meeting));
  if (!open) co_return;
  changing_.reset();
  Q_EMIT changed();
  if (!done) showAppToast(l10n::texts().room_updateSettingsFailed());
}

}  // namespace ui

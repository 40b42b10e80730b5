#include "meeting_option_model.h"

#include "providers/account/plan_limits.h"
#include "providers/app/server_config_provider.h"

namespace ui {
namespace {

using Texts = l10n::AppLocalizations;
using data::MeetingDetails;

// What a request cannot leave out, as it is. The service keeps the rest.
data::MeetingUpdateRequest requestFor(const data::MeetingModel& meeting) {
  return {.title = meeting.title,
          .isPasswordProtected = meeting.isPasswordProtected,
          .meetingPassword = meeting.meetingPassword,
          .waitingRoomEnabled = meeting.waitingRoomEnabled,
          .dialInEnabled = meeting.dialInEnabled,
          .hostVideoOn = meeting.hostVideoOn,
          .participantVideoOn = meeting.participantVideoOn,
          .participantScreenShareOn = meeting.participantScreenShareOn};
}

}  // namespace

MeetingOptionModel::MeetingOptionModel()
    : doors_({option(&MeetingDetails::waitingRoomEnabled, &Texts::room_enableWaitingRoom,
                     &Texts::room_enableWaitingRoomDesc,
                     [](const kit::Ref& ref) {
                       return ref.watch(providers::waitingRoomUiEnabledProvider);
                     }),
              option(&MeetingDetails::dialInEnabled, &Texts::room_allowDialIn,
                     &Texts::room_allowDialInDesc,
                     [](const kit::Ref& ref) {
                       return ref.watch(providers::planAllowsDialInProvider) &&
                              !ref.watch(providers::dialInNumbersProvider).isEmpty();
                     })},
             &Texts::room_updateSettingsFailed),
      permissions_({option(&MeetingDetails::participantAudioOn, &Texts::room_allowUnmute,
                           &Texts::room_allowUnmuteDesc),
                    option(&MeetingDetails::participantVideoOn, &Texts::room_allowStartVideo,
                           &Texts::room_allowStartVideoDesc),
                    option(&MeetingDetails::participantScreenShareOn, &Texts::room_allowScreenShare,
                           &Texts::room_allowScreenShareDesc)},
                   &Texts::room_updateSettingsFailed) {}

Switch MeetingOptionModel::option(bool MeetingDetails::*flag, Message text, Message description,
                                  std::function<bool(const kit::Ref&)> offered) {
  const auto isOn = [this, flag](const kit::Ref& ref) {
    const auto meeting = meetingOf(ref.watch(details()));
    return meeting && *meeting.*flag;
  };
  return {.text = text,
          .description = description,
          .isOn = isOn,
          .change = [this, flag](kit::Container&, bool on) { return change(flag, on); },
          .offered = std::move(offered)};
}

void MeetingOptionModel::start() {
  follow(details(), [this](const auto&) { Q_EMIT changed(); });
  doors_.startWith(container());
  permissions_.startWith(container());
}

QString MeetingOptionModel::title() const {
  const auto meeting = meetingOf(container().read(details()));
  const QString title = meeting ? meeting->title.trimmed() : QString();
  return title.isEmpty() ? l10n::texts().room_meetingOption() : title;
}

bool MeetingOptionModel::isLoaded() const { return container().read(details()).hasData(); }

bool MeetingOptionModel::hasFailed() const {
  const auto now = container().read(details());
  return !now.hasData() && now.hasError() && !now.isLoading();
}

void MeetingOptionModel::loadAgain() {
  container().holder(details())->loadMeetingDetails().detach();
}

kit::Task<> MeetingOptionModel::change(bool MeetingDetails::*flag, bool on) {
  static constexpr auto save = [](std::shared_ptr<providers::MeetingDetailsNotifier> holder,
                                  bool MeetingDetails::*flag, bool on) -> kit::Task<> {
    bool done = false;
    if (auto meeting = meetingOf(holder->state())) {
      *meeting.*flag = on;
      auto request = requestFor(*meeting);
      if (flag == &MeetingDetails::participantAudioOn) request.participantAudioOn = on;
      done = co_await holder->updateMeeting(std::move(request));
    }
    if (!done) throw std::runtime_error("the meeting was not changed");
  };
  const auto kept = container().keep(details());  // also when the panel closes meanwhile
  co_await changes_.run(
      [holder = container().holder(details()), flag, on] { return save(holder, flag, on); });
}

}  // namespace ui

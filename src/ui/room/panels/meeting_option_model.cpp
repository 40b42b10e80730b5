#include "meeting_option_model.h"

#include "providers/account/plan_limits.h"
#include "providers/app/server_config_provider.h"

namespace ui {
namespace {

using Texts = l10n::AppLocalizations;
using data::MeetingDetails;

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
    const auto turned = [flag, on](MeetingDetails meeting) {
      meeting.*flag = on;
      auto request = data::MeetingUpdateRequest::of(meeting);
      if (flag == &MeetingDetails::participantAudioOn) request.participantAudioOn = on;
      return request;
    };
    if (!co_await holder->updateMeeting(turned))
      throw std::runtime_error("the meeting was not changed");
  };
  const auto kept = container().keep(details());  // also when the panel closes meanwhile
  co_await changes_.run(
      [holder = container().holder(details()), flag, on] { return save(holder, flag, on); });
}

}  // namespace ui

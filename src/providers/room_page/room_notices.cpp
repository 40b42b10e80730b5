#include "providers/room_page/room_notices.h"

#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/choices/switches.h"
#include "providers/devices/device_providers.h"
#include "providers/devices/local_media_control.h"
#include "providers/rights/effective_host.h"
#include "providers/room_session/room_notifier.h"
#include "providers/room_session/waiting_list.h"
#include "providers/room_view/room_view.h"
#include "providers/signals/participant_requests.h"
#include "providers/whiteboard/whiteboard_controller.h"
#include "services/notifications/notifications.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

using WaitingPeople = QList<WaitingParticipant>;

// Somebody may have come while another one left: how many there are does not tell.
WaitingPeople newcomersOf(const WaitingPeople& known, const WaitingPeople& people) {
  WaitingPeople newcomers;
  for (const auto& one : people)
    if (std::ranges::find(known, one.participantKey, &WaitingParticipant::participantKey) ==
        known.end())
      newcomers += one;
  return newcomers;
}

QString waitingText(const WaitingPeople& newcomers, qsizetype waiting) {
  const auto texts = l10n::texts();
  return newcomers.size() == 1 ? texts.room_waitingNotifyBody(newcomers.first().participantName)
                               : texts.room_waitingNotifyBodyMany(static_cast<int>(waiting));
}

}  // namespace

void RoomNotices::start() {
  follow(micRepairFailedProvider, [this](const int* before, const int& now) {
    if (before && *before < now) desk_.screen.toast(l10n::texts().room_micRepairFailed());
  });
  follow(micSilentProvider, [this](const int*, const int&) {
    desk_.screen.toast(l10n::texts().room_micSilent());
  });
  follow(screenShareLostProvider, [this](const int*, const int&) { tellShareLost(); });
  follow(screenShareStoppedProvider, [this](const auto*, const kit::Wish<QString>& news) {
    desk_.screen.tell(l10n::texts().room_shareLostTitle(), news.what);
  });
  follow(data::backgroundEffectFailuresProvider, [this](const int*, const int&) {
    desk_.screen.toast(l10n::texts().room_bgEffectUnavailable());
  });
  follow(audioOutputErrorProvider, [this](const int*, const int&) {
    desk_.screen.toast(l10n::texts().room_audioOutputSwitchFailed());
  });
  follow(deviceGoneProvider,
         [this](const auto*, const kit::Wish<DeviceGone>& news) { deviceVanished(news.what); });
  follow(waitingRoomParticipantsNotifierProvider,
         [this](const WaitingRoomParticipantsState* before,
                const WaitingRoomParticipantsState& now) { waitingListChanged(before, now); });
  follow(whiteboardNotifierProvider(desk_.meetingId),
         [this](const WhiteboardState* before, const WhiteboardState& now) {
           if (before && before->closing != now.closing) boardCloses(now.closing);
         });
  follow(roomNotifierProvider, [this](const RoomState* before, const RoomState& now) {
    if (before) roomChanged(*before, now);
  });
  follow(participantRequestsProvider,
         [this](const auto*, const auto& request) { asked(request.what); });
  follow(
      effectiveHostProvider,
      [this](const bool* before, const bool& leads) {
        desk_.screen.reviewNotices();
        const auto waiting = desk_.values.holder(waitingRoomParticipantsNotifierProvider);
        if (leads && !(before && *before))
          kit::spawn(waiting->start(desk_.meetingId), u"[room] who waits"_s);
        else if (!leads && desk_.room().isLive())
          waiting->stop();
      },
      kit::Fire::atOnceToo);
}

void RoomNotices::deviceVanished(const DeviceGone& device) {
  const auto texts = l10n::texts();
  desk_.screen.toast(device.replacement
                         ? texts.room_deviceDisconnectedUsing(device.label, *device.replacement)
                         : texts.room_deviceDisconnected(device.label));
}

void RoomNotices::boardCloses(WbClosing closing) {
  if (closing == WbClosing::failed)
    desk_.screen.toast(l10n::texts().meeting_serviceUnreachable());
  else if (closing == WbClosing::unsaved)
    kit::spawn(askForUnsavedBoard(), u"[room] closing the whiteboard"_s);
}

kit::Task<> RoomNotices::askForUnsavedBoard() {
  const auto open = desk_.life();
  const bool closes = co_await desk_.screen.confirmUnsavedBoard();
  if (open && closes)
    co_await desk_.values.holder(whiteboardNotifierProvider(desk_.meetingId))->close(true);
}

// Whoever shares looks at something else than this window. While the meeting is away the page says
// so already.
void RoomNotices::roomChanged(const RoomState& before, const RoomState& now) {
  if (now.isError() && before.isScreenShareEnabled()) shareLost_ = true;
  if (now.isConnected() && std::exchange(shareLost_, false)) tellShareLost();
  desk_.screen.reviewNotices();
}

void RoomNotices::tellShareLost() {
  desk_.screen.tell(l10n::texts().room_shareLostTitle(), l10n::texts().room_shareLostBody());
}

void RoomNotices::waitingListChanged(const WaitingRoomParticipantsState* before,
                                     const WaitingRoomParticipantsState& now) {
  const auto notifications = desk_.values.read(services::waitingNotificationServiceProvider);
  const auto& people = now.participants;
  desk_.screen.reviewNotices();
  if (people.isEmpty()) return notifications->cancel(desk_.meetingId);
  const bool isKnown = before && before->meetingUuid == now.meetingUuid;
  const auto newcomers = newcomersOf(isKnown ? before->participants : WaitingPeople(), people);
  if (newcomers.isEmpty()) return;
  if (desk_.values.read(notificationSettingsProvider).enabled &&
      !desk_.values.read(services::chatNotificationServiceProvider)->appHasFocus())
    notifications->show(desk_.meetingId, l10n::texts().room_waitingNotifyTitle(),
                        waitingText(newcomers, people.size()));
  if (desk_.values.read(pipModeProvider) ||
      desk_.values.read(roomViewProvider).isInSight(RoomPanel::participants))
    return;
  const auto texts = l10n::texts();
  const auto newest = newcomers.last();
  const auto admit = [this, key = newest.participantKey] {
    desk_.perform(desk_.values.holder(waitingRoomParticipantsNotifierProvider)->admit(key),
                  l10n::texts().home_actionFailed());
  };
  const auto view = [this] {
    desk_.values.holder(roomViewProvider)->open(RoomPanel::participants);
  };
  desk_.screen.notify({.text = texts.room_waitingToastEntered(newest.participantName),
                       .primary = {{texts.room_toastAdmit(), admit}},
                       .secondary = {{texts.room_toastView(), view}},
                       .subject = u"waiting"_s,
                       .holds = [this, key = newest.participantKey] { return isWaiting(key); }});
}

bool RoomNotices::isWaiting(const QString& participantKey) const {
  const auto people = desk_.values.read(waitingRoomParticipantsNotifierProvider).participants;
  return desk_.values.read(effectiveHostProvider) &&
         std::ranges::find(people, participantKey, &WaitingParticipant::participantKey) !=
             people.end();
}

void RoomNotices::asked(const ParticipantRequest& request) {
  const auto texts = l10n::texts();
  const bool video = request.kind == ParticipantRequestKind::startVideo;
  const QString& name = request.fromName;
  const QString text = video            ? name.isEmpty() ? texts.room_startVideoRequestedNoName()
                                                         : texts.room_startVideoRequested(name)
                                  : name.isEmpty() ? texts.room_unmuteRequestedNoName()
                                        : texts.room_unmuteRequested(name);
  const auto agree = [this, video] {
    const auto control = desk_.values.read(localMediaControlProvider);
    const auto texts = l10n::texts();
    if (video)
      desk_.perform(control->setCameraEnabled(true), texts.room_unableToUpdateCamera());
    else
      desk_.perform(control->setMicrophoneEnabled(true), texts.room_unableToUpdateMicrophone());
  };
  const auto source = video ? media::TrackSource::camera : media::TrackSource::microphone;
  desk_.screen.notify(
      {.text = text,
       .primary = {{video ? texts.room_tileStartVideo() : texts.room_unmute(), agree}},
       .secondary = {{texts.room_toastLater(), {}}},
       .subject = video ? u"video"_s : u"microphone"_s,
       .holds = desk_.untilOn(source)});
}

}  // namespace providers

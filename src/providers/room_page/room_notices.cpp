#include "providers/room_page/room_notices.h"

#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/choices/switches.h"
#include "providers/devices/device_providers.h"
#include "providers/devices/local_media_control.h"
#include "providers/joining/room_values.h"
#include "providers/rights/rights.h"
#include "providers/room_session/leaders.h"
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

QString waitingText(const WaitingPeople& newcomers, qsizetype waiting, bool names) {
  const auto texts = l10n::texts();
  return names && newcomers.size() == 1 && newcomers.first().hasName()
             ? texts.room_waitingNotifyBody(newcomers.first().participantName)
             : texts.room_waitingNotifyBodyMany(static_cast<int>(waiting));
}

}  // namespace

void RoomNotices::start() {
  follow(micRepairFailedProvider, [this](const auto*, const auto&) {
    context_.screen.showToast(l10n::texts().room_micRepairFailed());
  });
  follow(cameraLostProvider, [this](const auto*, const auto&) {
    const bool mayFilm = context_.values.read(mayProvider(Act::film));
    context_.screen.showToast(mayFilm ? l10n::texts().room_cameraTurnedOff() : whyNot(Act::film));
  });
  follow(micSilentProvider, [this](const auto*, const auto&) {
    context_.screen.showToast(l10n::texts().room_micSilent());
  });
  follow(notTurnedOnProvider, [this](const auto*, const kit::News<media::TrackSource>& news) {
    const auto texts = l10n::texts();
    context_.screen.showToast(news.what == media::TrackSource::camera
                                  ? texts.room_unableToUpdateCamera()
                                  : texts.room_unableToUpdateMicrophone());
  });
  follow(mutedByHostProvider, [this](const auto*, const auto&) { mutedByHost(); });
  follow(preMeetingPreferencesProvider, [this](const auto*, const auto&) { tellSilence(); });
  // It may be the room that is lost, or left.
  follow(screenShareLostProvider, [this](const auto*, const auto&) {
    shareLost_ = true;
    kit::postNextTurn([this, open = context_.life()] {
      if (open) tellShareLost();
    });
  });
  follow(screenShareStoppedProvider, [this](const auto*, const kit::News<QString>& news) {
    context_.screen.showMessage(l10n::texts().room_shareLostTitle(), news.what);
  });
  follow(data::backgroundEffectFailuresProvider, [this](const auto*, const auto&) {
    context_.screen.showToast(l10n::texts().room_bgEffectUnavailable());
  });
  follow(audioOutputErrorProvider, [this](const auto*, const auto&) {
    context_.screen.showToast(l10n::texts().room_deviceSwitchFailed());
  });
  follow(deviceGoneProvider,
         [this](const auto*, const kit::News<DeviceGone>& news) { deviceVanished(news.what); });
  follow(waitingRoomParticipantsNotifierProvider,
         [this](const WaitingRoomParticipantsState* before,
                const WaitingRoomParticipantsState& now) { waitingListChanged(before, now); });
  follow(whiteboardNotifierProvider(context_.meetingId),
         [this](const WhiteboardState* before, const WhiteboardState& now) {
           if (before && before->closing != now.closing) boardCloses(now.closing);
         });
  follow(roomNotifierProvider, [this](const auto*, const RoomState&) {
    tellShareLost();
    tellSilence();
    context_.screen.reviewNotices();
  });
  follow(participantRequestsProvider,
         [this](const auto*, const auto& request) { asked(request.what); });
  follow(
      leadsProvider,
      [this](const auto*, const std::optional<bool>& leads) {
        context_.screen.reviewNotices();
        const auto waiting = context_.values.holder(waitingRoomParticipantsNotifierProvider);
        if (leads == true)
          kit::spawn(waiting->start(context_.meetingId), u"[room] who waits"_s);
        else if (leads == false)
          waiting->stop();
      },
      kit::Fire::atOnceToo);
}

void RoomNotices::mutedByHost() {
  const auto texts = l10n::texts();
  RoomNotice notice{.text = texts.room_mutedByHostToast(), .subject = u"microphone"_s};
  if (context_.values.read(mayProvider(Act::speak))) {
    notice.primary = {
        texts.room_toastUnmute(), [this] {
          context_.perform(
              context_.values.read(localMediaControlProvider)->setMicrophoneEnabled(true),
              l10n::texts().room_unableToUpdateMicrophone());
        }};
    notice.holds = context_.untilOn(media::TrackSource::microphone);
  }
  context_.screen.showNotice(std::move(notice));
}

void RoomNotices::deviceVanished(const DeviceGone& device) {
  const auto texts = l10n::texts();
  context_.screen.showToast(
      device.replacement ? texts.room_deviceDisconnectedUsing(device.label, *device.replacement)
                         : texts.room_deviceDisconnected(device.label));
}

void RoomNotices::boardCloses(WbClosing closing) {
  if (closing == WbClosing::failed)
    context_.screen.showToast(l10n::texts().meeting_serviceUnreachable());
  else if (closing == WbClosing::unsaved)
    kit::spawn(askForUnsavedBoard(), u"[room] closing the whiteboard"_s);
}

kit::Task<> RoomNotices::askForUnsavedBoard() {
  const auto open = context_.life();
  const auto board = context_.values.holder(whiteboardNotifierProvider(context_.meetingId));
  const QString asked = board->boardUuid();
  const bool closes = co_await context_.screen.confirmUnsavedBoard();
  if (open && closes && board->boardUuid() == asked) co_await board->close(true);
}

// Whoever comes back after a while reads that nobody sees or hears him, whenever that is: the room
// may be there before him.
void RoomNotices::tellSilence() {
  auto wishes = context_.values.read(preMeetingPreferencesProvider);
  if (!context_.room().isConnected() || !std::exchange(wishes.fellSilent, false)) return;
  context_.values.set(preMeetingPreferencesProvider, wishes);
  if (!wishes.cameraEnabled && !wishes.micEnabled)
    context_.screen.showMessage(l10n::texts().room_quietAfterAbsence(), {});
}

// Whoever shares looks at something else than this window. While the meeting is away the page says
// so already.
void RoomNotices::tellShareLost() {
  if (!context_.room().isLive() || !std::exchange(shareLost_, false)) return;
  context_.screen.showMessage(l10n::texts().room_shareLostTitle(),
                              l10n::texts().room_shareLostBody());
}

void RoomNotices::waitingListChanged(const WaitingRoomParticipantsState* before,
                                     const WaitingRoomParticipantsState& now) {
  const auto notifications = context_.values.read(services::waitingNotificationServiceProvider);
  const auto& people = now.participants;
  context_.screen.reviewNotices();
  if (people.isEmpty()) return notifications->cancel(context_.meetingId);
  const bool isKnown = before && before->meetingUuid == now.meetingUuid;
  const auto newcomers = newcomersOf(isKnown ? before->participants : WaitingPeople(), people);
  if (newcomers.isEmpty()) {
    if (!announced_.isEmpty() && !isWaiting(announced_)) announce(people.last());
    return;
  }
  // On a shared screen it lies over what the others look at.
  const bool names = !context_.room().isScreenShareEnabled();
  if (context_.values.read(notificationSettingsProvider).enabled &&
      !context_.values.read(services::chatNotificationServiceProvider)->appHasFocus())
    notifications->show(context_.meetingId, l10n::texts().room_waitingNotifyTitle(),
                        waitingText(newcomers, people.size(), names));
  announce(newcomers.last());
}

// Of many who come at once only the last is named, or there would be no end of notices. Once he is
// in, whoever has let him in, or has given up, the next one is: nobody is forgotten.
void RoomNotices::announce(const WaitingParticipant& one) {
  announced_ = one.participantKey;
  if (context_.values.read(pipModeProvider) ||
      context_.values.read(roomViewProvider).isInSight(RoomPanel::participants))
    return;
  const auto texts = l10n::texts();
  const auto admit = [this, key = one.participantKey] {
    context_.perform(context_.values.holder(waitingRoomParticipantsNotifierProvider)->admit(key),
                     l10n::texts().home_actionFailed());
  };
  const auto view = [this] {
    context_.values.holder(roomViewProvider)->open(RoomPanel::participants);
  };
  context_.screen.showNotice(
      {.text = one.knocks(),
       .primary = {{texts.room_toastAdmit(), admit}},
       .secondary = {{texts.room_toastView(), view}},
       .subject = u"waiting"_s,
       .holds = [this, key = one.participantKey] { return isWaiting(key); }});
}

bool RoomNotices::isWaiting(const QString& participantKey) const {
  const auto people = context_.values.read(waitingRoomParticipantsNotifierProvider).participants;
  return std::ranges::find(people, participantKey, &WaitingParticipant::participantKey) !=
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
    const auto control = context_.values.read(localMediaControlProvider);
    const auto texts = l10n::texts();
    if (video)
      context_.perform(control->setCameraEnabled(true), texts.room_unableToUpdateCamera());
    else
      context_.perform(control->setMicrophoneEnabled(true), texts.room_unableToUpdateMicrophone());
  };
  const auto source = video ? media::TrackSource::camera : media::TrackSource::microphone;
  context_.screen.showNotice(
      {.text = text,
       .primary = {{video ? texts.room_tileStartVideo() : texts.room_unmute(), agree}},
       .secondary = {{texts.room_toastLater(), {}}},
       .subject = video ? u"video"_s : u"microphone"_s,
       .holds = context_.untilOn(source)});
}

}  // namespace providers

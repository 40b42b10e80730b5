#include "providers/room_page/room_recording.h"

#include "data/failure.h"
#include "data/repositories/meeting_repository.h"
#include "kit/state/basics.h"
#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/devices/remote_subscriptions.h"
#include "providers/devices/room_media_values.h"
#include "providers/joining/room_values.h"
#include "providers/recording/local_recording_controller.h"
#include "providers/recording/record_control.h"
#include "providers/recording/recorders.h"
#include "providers/recording/recording_scene_source.h"
#include "providers/rights/own_place.h"
#include "providers/rights/rights.h"
#include "providers/room_session/end_rules.h"
#include "providers/room_view/room_view.h"
#include "providers/signals/local_recording_room.h"
#include "providers/signals/recording_transition.h"
#include "services/sounds/ui_sound_service.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {

using Recorder = LocalRecordingController;

void RoomRecording::start() {
  auto& values = context_.values;
  const auto recorder = values.holder(localRecordingControllerProvider);
  recorder->sceneSource = [this] {
    return recordingSceneInput(
        context_.room(), context_.values.read(roomViewPrefsProvider),
        context_.values.read(currentScreenSharerProvider).value_or(QString()),
        context_.values.read(roomViewProvider).mode == StageMode::speaker);
  };

  recorder->sceneWatcher = [this](const auto& scene) { receive(scene); };
  follow(localRecordingControllerProvider, [this](const auto*, LocalRecordingStatus now) {
    if (now == LocalRecordingStatus::idle) receive({});
  });

  follow(recordingActiveProvider,
         [this](const bool* before, const bool& now) { recordingChanged(before && *before, now); });
  follow(recordedOnDeviceProvider,
         [this](const bool* before, const bool& now) { recordingChanged(before && *before, now); });
  follow(recordingPausedProvider,
         [this](const bool*, const bool&) { context_.screen.reviewNotices(); });
  follow(localRecordingRoomProvider,
         [this](const LocalRecordingRoomState* before, const LocalRecordingRoomState& now) {
           if (!before || !before->seeded || !now.seeded) return;
           if (isPermitted(*before) != isPermitted(now)) permissionChanged(isPermitted(now));
         });
  follow(mayProvider(Act::recordHere),
         [this](const bool*, const bool& mayRecord) { rightChanged(mayRecord); });
  follow(
      autoStartLocalRecordingProvider(context_.meetingId),
      [this](const bool*, const bool& wanted) {
        if (wanted) kit::spawn(recordAutomatically(), u"[localrec] automatic recording"_s);
      },
      kit::Fire::atOnceToo);
}

// Cameras that are on another page of the stage would stand still in the recording.
void RoomRecording::receive(const services::RecordingScene& scene) const {
  RemoteSubscriptions::Shown cameras;
  const auto people = context_.room().participants();
  for (const auto& placed : services::layoutRecordingScene(scene)) {
    const auto identity = QString::fromStdString(placed.tile.identity);
    const auto person = std::ranges::find(people, identity, &media::Participant::identity);
    if (placed.tile.share || person == people.end() || person->isLocal) continue;
    cameras[person->sid] = QSizeF(placed.width, placed.height).toSize();
  }
  context_.values.read(remoteSubscriptionsProvider)->updateRecorded(std::move(cameras));
}

void RoomRecording::roomChanged(const RoomState* previous, const RoomState& next) {
  const bool isLost = next.end() && ruleOf(*next.end()).tryAgain != TryAgain::never;
  if (previous && previous->isLive() && !next.isLive())
    context_.values.holder(localRecordingControllerProvider)
        ->stop(isLost ? Recorder::End::connectionLost : Recorder::End::wanted)
        .detach();
  if (!next.isConnected() || (previous && previous->isConnected())) return;
  context_.values.holder(localRecordingControllerProvider)->reportStillRecording().detach();
}

void RoomRecording::askAgain() { kit::spawn(seed(questions_.next()), u"[localrec] who records"_s); }

bool RoomRecording::isPermitted(const LocalRecordingRoomState& state) const {
  return state.permitted.contains(context_.values.read(ownPlaceProvider).canonicalId);
}

void RoomRecording::permissionChanged(bool permitted) {
  const auto texts = l10n::texts();
  context_.screen.showToast(permitted ? texts.room_youMayRecordLocally()
                                      : texts.room_yourLocalRecordingRevoked());
}

// Whoever loses the right while he records has that told and his file finished.
void RoomRecording::rightChanged(bool mayRecord) {
  const auto recorder = context_.values.holder(localRecordingControllerProvider);
  if (mayRecord || !context_.room().isLive() || recorder->state() == LocalRecordingStatus::idle)
    return;
  context_.screen.showToast(whyNot(Act::recordHere));
  recorder->stop().detach();
}

// --- Telling it once ---

void RoomRecording::recordingChanged(bool before, bool now) {
  if (now && !before) announce();
  if (!isRecorded()) announced_ = false;
  context_.screen.reviewNotices();
}

bool RoomRecording::isRecorded() const {
  return context_.values.read(recordingActiveProvider) ||
         context_.values.read(recordedOnDeviceProvider);
}

void RoomRecording::announce() {
  if (std::exchange(announced_, true)) return;
  context_.values.read(services::uiSoundServiceProvider)->playRecordingOn().detach();
  const auto holds = [this] {
    return isRecorded() && !context_.values.read(recordingPausedProvider);
  };
  context_.screen.showNotice({.text = l10n::texts().room_recordingConsent(), .holds = holds});
}

// --- Who records already ---

kit::Task<> RoomRecording::seed(kit::Generation::Token question) {
  const auto open = context_.life();
  const auto clock = context_.values.read(kit::clockProvider);
  for (const auto pause : {3s, 10s, 0s}) {
    const bool done = co_await trySeed();
    if (done || pause == 0s || !open) co_return;
    co_await kit::sleep(*clock, pause);
    if (!open || !question.current()) co_return;
  }
}

kit::Task<bool> RoomRecording::trySeed() {
  const auto open = context_.life();
  const auto repository = context_.values.read(data::meetingRepositoryProvider);
  const auto token = context_.chatToken();
  const auto before = context_.values.read(localRecordingRoomProvider);
  try {
    const auto snapshot = co_await repository->localRecordingState(context_.meetingId, token);
    // An event that has come meanwhile may be newer than the answer.
    if (open && context_.values.read(localRecordingRoomProvider) != before) co_return false;
    if (!open) co_return true;
    context_.values.holder(localRecordingRoomProvider)->seed(snapshot);
    context_.values.holder(localRecordingControllerProvider)
        ->endForgotten(context_.meetingId)
        .detach();
    co_return true;
  } catch (const std::exception&) {
    kit::logInfo(u"[localrec] state seed failed: "_s + kit::currentErrorText());
  }
  co_return false;
}

// --- Recording by itself ---

kit::Task<> RoomRecording::recordAutomatically() {
  const auto recorder = context_.values.holder(localRecordingControllerProvider);
  if (recorder->state() != LocalRecordingStatus::idle || std::exchange(triedAutomatically_, true))
    co_return;
  kit::logInfo(u"[localrec] automatic recording: starting on this device"_s);
  const auto meeting = context_.meeting();
  const QString title = meeting ? meeting->title : QString();
  const auto open = context_.life();
  const auto clock = context_.values.read(kit::clockProvider);
  for (const auto pause : {3s, 10s, 0s}) {
    QString refusal;
    bool mayPass = false;
    try {
      co_return co_await recorder->start(context_.meetingId, title);
    } catch (const std::exception& error) {
      kit::logWarning(u"[localrec] automatic recording failed to start: "_s +
                      kit::currentErrorText());
      mayPass = dynamic_cast<const data::Unavailable*>(&error);
      refusal = localRecordingErrorText(std::current_exception());
    }
    if (!open) co_return;
    if (!mayPass || pause == 0s) co_return context_.screen.showToast(refusal, 8s);
    co_await kit::sleep(*clock, pause);
    // It may have been started by hand, or not be wanted any more.
    if (!open || recorder->state() != LocalRecordingStatus::idle ||
        !context_.values.read(autoStartLocalRecordingProvider(context_.meetingId)))
      co_return;
  }
}

}  // namespace providers

#include "room_bar_model.h"

#include "l10n/localization.h"
#include "providers/chat/chat_notifier.h"
#include "providers/devices/local_media_control.h"
#include "providers/meetings/meeting_details.h"
#include "providers/rights/effective_host.h"
#include "providers/rights/rights.h"
#include "providers/room_session/room_notifier.h"
#include "providers/room_session/waiting_list.h"

namespace ui {

using providers::Act, providers::mayProvider;
using providers::RoomPanel;

void RoomBarModel::start() {
  const auto look = [this](const auto&) { refresh(); };
  follow(providers::roomNotifierProvider, look);
  follow(providers::deviceOpStateProvider, look);
  follow(providers::meetingDetailsNotifierProvider(meetingId()), look);
  follow(providers::roomViewProvider, look);
  follow(providers::currentScreenSharerProvider, look);
  follow(providers::effectiveHostProvider, look);
  follow(mayProvider(Act::speak), look);
  follow(mayProvider(Act::film), look);
  follow(providers::waitingRoomParticipantsNotifierProvider, look);
  follow(providers::chatNotifierProvider(meetingId()), look);
}

void RoomBarModel::refresh() {
  const BarState next = read();
  if (std::exchange(shown_, next) != next) Q_EMIT changed();
}

BarState RoomBarModel::read() const {
  const auto& values = container();
  const auto room = values.read(providers::roomNotifierProvider);
  const auto busy = values.read(providers::deviceOpStateProvider);
  const auto view = values.read(providers::roomViewProvider);
  const auto meeting =
      meetingOf(values.read(providers::meetingDetailsNotifierProvider(meetingId())));

  BarState next;
  next.live = room.isLive();
  next.wide = view.wide;
  next.microphone = {room.isMicrophoneEnabledForDisplay(), busy.mic,
                     room.isMicrophoneEnabled() || values.read(mayProvider(Act::speak))};
  next.camera = {room.isCameraEnabledForDisplay(), busy.camera,
                 room.isCameraEnabled() || values.read(mayProvider(Act::film))};
  next.people = static_cast<int>(room.participants().size());
  if (values.read(providers::effectiveHostProvider))
    next.waiting = static_cast<int>(
        values.read(providers::waitingRoomParticipantsNotifierProvider).participants.size());
  next.unread = values.read(providers::chatNotifierProvider(meetingId())).unreadCount();
  next.participantsOpen = view.isOpen(RoomPanel::participants);
  next.chatOpen = view.isOpen(RoomPanel::chat);
  next.gallery = view.mode == providers::StageMode::grid;
  next.canChangeView = !values.read(providers::currentScreenSharerProvider);
  next.leaveHasMenu = room.isHost() && meeting && meeting->status == data::MeetingStatus::started;
  return next;
}

// --- Microphone and camera ---

void RoomBarModel::pressMicrophone() {
  const bool on = next(microphone_, shown_.microphone);
  const auto control = container().read(providers::localMediaControlProvider);
  perform(fulfil(control->setMicrophoneEnabled(on), microphone_),
          l10n::texts().room_unableToUpdateMicrophone());
}

void RoomBarModel::pressCamera() {
  const bool on = next(camera_, shown_.camera);
  const auto control = container().read(providers::localMediaControlProvider);
  perform(fulfil(control->setCameraEnabled(on), camera_),
          l10n::texts().room_unableToUpdateCamera());
}

bool RoomBarModel::next(Wish& wish, const DeviceButton& button) {
  ++wish.presses;
  wish.on = !wish.on.value_or(button.on);
  return *wish.on;
}

kit::Task<> RoomBarModel::fulfil(kit::Task<> work, Wish& wish) {
  const auto open = life();
  const int press = wish.presses;
  std::exception_ptr failure;
  try {
    co_await std::move(work);
  } catch (...) {
    failure = std::current_exception();
  }
  if (open && wish.presses == press) wish.on.reset();
  if (failure) std::rethrow_exception(failure);
}

// --- Panels and view ---

void RoomBarModel::toggle(RoomPanel panel) {
  container().holder(providers::roomViewProvider)->toggle(panel);
}

void RoomBarModel::changeView() {
  if (shown_.canChangeView) container().holder(providers::roomViewProvider)->toggleMode();
}

}  // namespace ui

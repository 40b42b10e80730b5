#include "room_bar_model.h"

#include "providers/chat/chat_notifier.h"
#include "providers/chat/chat_people.h"
#include "providers/room_session/attendance.h"
#include "providers/room_session/room_notifier.h"
#include "providers/room_session/waiting_list.h"

namespace ui {

using providers::RoomPanel;

void RoomBarModel::start() {
  const auto look = [this](const auto&) { refresh(); };
  follow(providers::roomNotifierProvider, look);
  follow(providers::attendingProvider, look);
  follow(providers::roomViewProvider, look);
  follow(providers::currentScreenSharerProvider, look);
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
  const auto view = values.read(providers::roomViewProvider);

  BarState next;
  next.live = room.isLive();
  next.inMeeting = values.read(providers::attendingProvider);
  next.wide = view.wide;
  next.people = static_cast<int>(room.participants().size());
  next.waiting = static_cast<int>(
      values.read(providers::waitingRoomParticipantsNotifierProvider).participants.size());
  next.unread = values.read(providers::chatNotifierProvider(meetingId())).unreadCount();
  next.participantsOpen = view.isOpen(RoomPanel::participants);
  next.chatOpen = view.isOpen(RoomPanel::chat);
  next.gallery = view.mode == providers::StageMode::grid;
  next.canChangeView = !values.read(providers::currentScreenSharerProvider);
  return next;
}

void RoomBarModel::toggle(RoomPanel panel) {
  container().holder(providers::roomViewProvider)->toggle(panel);
}

void RoomBarModel::toggleChat() {
  const auto view = container().holder(providers::roomViewProvider);
  const auto caller = providers::privateCaller(container(), meetingId());
  if (caller && !view->state().isOpen(RoomPanel::chat)) view->keepChatWith(*caller);
  view->toggle(RoomPanel::chat);
}

void RoomBarModel::changeView() {
  if (shown_.canChangeView) container().holder(providers::roomViewProvider)->toggleMode();
}

}  // namespace ui

#include "providers/room_view/room_view.h"

#include <algorithm>

namespace providers {

using enum RoomPanel;

const kit::NotifierProvider<RoomViewNotifier> roomViewProvider{"roomView", kit::Keep::always};
const kit::Cell<bool> pipModeProvider{"pipMode", false, kit::Keep::always};

namespace {

const QList<RoomPanel> everyPanel{participants, meetingInfo, meetingOptions, chat, settings};

void dock(RoomView& view, RoomPanel panel, const QList<RoomPanel>& inPlaceOf) {
  view.docked.removeIf([&](RoomPanel one) { return inPlaceOf.contains(one) || one == panel; });
  view.docked += panel;
  std::ranges::sort(view.docked);
}

}  // namespace

QList<RoomPanel> RoomView::beside() const {
  return wide ? docked.last(std::min<qsizetype>(places, docked.size())) : QList<RoomPanel>();
}

void RoomViewNotifier::reset() { setState({.wide = state().wide, .places = state().places}); }

void RoomViewNotifier::setWide(bool wide, int places) {
  RoomView next = state();
  next.wide = wide;
  next.places = places;
  // Beside the stage there is room for what lay over it.
  const auto sheet = wide ? std::exchange(next.sheet, std::nullopt) : std::nullopt;
  if (sheet && !next.isDocked(*sheet)) dock(next, *sheet, everyPanel);
  setState(next);
}

void RoomViewNotifier::toggleMode() {
  RoomView next = state();
  next.mode = next.mode == StageMode::grid ? StageMode::speaker : StageMode::grid;
  setState(next);
}

void RoomViewNotifier::showPage(int index, int count) {
  RoomView next = state();
  next.pageIndex = index;
  next.pageCount = count;
  setState(next);
}

void RoomViewNotifier::toggle(RoomPanel panel) {
  state().isOpen(panel) ? close(panel) : open(panel);
}

void RoomViewNotifier::open(RoomPanel panel) { show(state(), panel, everyPanel); }

void RoomViewNotifier::openGroupChat() {
  RoomView next = state();
  next.chatPeerId.renew({});
  show(next, chat, everyPanel);
}

void RoomViewNotifier::openDirectChat(const QString& peerId) {
  RoomView next = state();
  next.chatPeerId.renew(peerId);
  show(next, chat, {settings, participants});
}

void RoomViewNotifier::openSettings(SettingsSection section) {
  RoomView next = state();
  next.settingsSection.renew(section);
  show(next, settings, {chat, participants});
}

void RoomViewNotifier::show(RoomView next, RoomPanel panel, const QList<RoomPanel>& inPlaceOf) {
  if (next.wide)
    dock(next, panel, inPlaceOf);
  else
    next.sheet = panel;
  ++next.openings;
  // The small window has no place for panels.
  ref().set(pipModeProvider, false);
  setState(next);
}

void RoomViewNotifier::keepChatWith(const QString& peerId) {
  RoomView next = state();
  next.chatPeerId.what = peerId;
  setState(next);
}

void RoomViewNotifier::setInSight(RoomPanel panel, bool inSight) {
  RoomView next = state();
  next.covered.removeAll(panel);
  if (!inSight) next.covered += panel;
  setState(next);
}

void RoomViewNotifier::close(RoomPanel panel) {
  RoomView next = state();
  if (next.sheet == panel) next.sheet.reset();
  next.docked.removeAll(panel);
  setState(next);
}

bool RoomViewNotifier::closeAll() {
  RoomView next = state();
  // Docked ones are out of sight in a narrow window and come back in a wide one.
  const bool anything = next.sheet || (next.wide && !next.docked.isEmpty());
  next.sheet.reset();
  if (next.wide) next.docked.clear();
  setState(next);
  return anything;
}

}  // namespace providers

#include "providers/room_view/view_prefs.h"

namespace providers {

void RoomViewPrefsNotifier::togglePin(const QString& identity) {
  auto next = state();
  if (next.pinnedIdentities.removeAll(identity) == 0) next.pinnedIdentities += identity;
  setState(std::move(next));
}

void RoomViewPrefsNotifier::unpin(const QString& identity) {
  auto next = state();
  next.pinnedIdentities.removeAll(identity);
  setState(std::move(next));
}

void RoomViewPrefsNotifier::clearPin() {
  auto next = state();
  next.pinnedIdentities.clear();
  setState(std::move(next));
}

void RoomViewPrefsNotifier::toggleHideSelfView() {
  auto next = state();
  next.hideSelfView = !next.hideSelfView;
  setState(std::move(next));
}

void RoomViewPrefsNotifier::toggleHideNonVideo() {
  auto next = state();
  next.hideNonVideo = !next.hideNonVideo;
  setState(std::move(next));
}

void RoomViewPrefsNotifier::toggleFit(const QString& identity) {
  auto next = state();
  if (!next.flippedFitIdentities.remove(identity)) next.flippedFitIdentities.insert(identity);
  setState(std::move(next));
}

const kit::NotifierProvider<RoomViewPrefsNotifier> roomViewPrefsProvider{"roomViewPrefs",
                                                                         kit::Keep::always};

}  // namespace providers

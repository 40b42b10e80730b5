// What the user chose for the people of the present room, by media identity.
#pragma once

#include <QSet>
#include <QStringList>

#include "kit/state/notifier.h"

namespace providers {

struct RoomViewPrefs {
  QStringList pinnedIdentities;  // in the order of pinning
  bool hideNonVideo = false;
  bool hideSelfView = false;
  QSet<QString> flippedFitIdentities;  // shown whole where others fill their tile, or the reverse
  bool isPinned(const QString& identity) const { return pinnedIdentities.contains(identity); }
  bool hasFlippedFit(const QString& identity) const {
    return flippedFitIdentities.contains(identity);
  }
  friend bool operator==(const RoomViewPrefs&, const RoomViewPrefs&) = default;
};

class RoomViewPrefsNotifier : public kit::Notifier<RoomViewPrefs> {
 public:
  void togglePin(const QString& identity);
  void unpin(const QString& identity);
  void clearPin();
  void toggleHideSelfView();
  void toggleHideNonVideo();
  void toggleFit(const QString& identity);
  void reset() { setState({}); }

 protected:
  RoomViewPrefs build() override { return {}; }
};
extern const kit::NotifierProvider<RoomViewPrefsNotifier> roomViewPrefsProvider;

}  // namespace providers

// How people want the meeting room to look: choices that are kept, and those for the present room.
#pragma once

#include <QSet>
#include <QStringList>

#include "kit/state/notifier.h"
#include "kit/task.h"

namespace providers {

struct DisplayPrefs {
  bool showChatPreviews = true;
  bool showReactions = true;  // off, they cannot be sent either
  bool reactionsAboveToolbar = true;
  bool animateEmojis = true;
  bool handRaiseChime = true;
  friend bool operator==(const DisplayPrefs&, const DisplayPrefs&) = default;
};

struct ScreenSharePrefs {
  bool enterFullscreenOnView = false;
  bool scaleToFit = true;
  bool sideBySide = false;
  bool preferWindowShare = false;
  friend bool operator==(const ScreenSharePrefs&, const ScreenSharePrefs&) = default;
};

// Switches kept together as one text.
template <typename Prefs>
class SwitchesNotifier : public kit::Notifier<Prefs> {
 public:
  using Switch = bool Prefs::*;

  void set(Switch one, bool on);

 protected:
  Prefs build() override;
};

extern const kit::NotifierProvider<SwitchesNotifier<DisplayPrefs>> displayPrefsProvider;
extern const kit::NotifierProvider<SwitchesNotifier<ScreenSharePrefs>> screenSharePrefsProvider;

// How many people one page of the gallery shows.
struct GalleryPageSizes {
  int narrow = 4;
  int wide = 9;
  friend bool operator==(const GalleryPageSizes&, const GalleryPageSizes&) = default;
};

struct GalleryPageSize {
  static QList<int> optionsFor(bool wide);
  // The layout's default in place of anything that is no option.
  static int sanitizeFor(std::optional<int> value, bool wide);
};

class GalleryPageSizeNotifier : public kit::Notifier<GalleryPageSizes> {
 public:
  void set(int value, bool wide);

 protected:
  GalleryPageSizes build() override;
};
extern const kit::NotifierProvider<GalleryPageSizeNotifier> galleryPageSizeProvider;

// Choices for the people of the present room, by media identity.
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

// These grow with every change of the room's tracks and of somebody's permissions.
extern const kit::Cell<int> roomTrackRevisionProvider;
extern const kit::Cell<int> roomPermissionRevisionProvider;

}  // namespace providers

// How the open meeting is shown: page, stage, controls bar and mini window read and write it here.
// Who is pinned or hidden is in the RoomViewPrefs (view_prefs.h).
#pragma once

#include <optional>

#include <QList>
#include <QString>

#include "kit/state/news.h"
#include "kit/state/notifier.h"

namespace providers {

enum class StageMode { grid, speaker };
// In the order in which they stand beside the stage.
enum class RoomPanel { participants, meetingInfo, meetingOptions, chat, settings };
enum class SettingsSection { none, video, audio, screenShare };

struct RoomView {
  StageMode mode = StageMode::grid;
  // Of the gallery, as the stage last drew it.
  int pageIndex = 0;
  int pageCount = 1;

  // Panels stand beside the stage in a wide window. A narrow one shows one at a time as a sheet,
  // and hides the docked ones until it is wide again.
  bool wide = true;
  int places = 2;           // beside the stage of a wide one
  QList<RoomPanel> docked;  // in their order, which ends with the newest
  std::optional<RoomPanel> sheet;
  int openings = 0;          // how often a panel was asked for, also one that was open
  QList<RoomPanel> covered;  // behind a full screen, a dialog or another program's window
  // Whom the chat is with; empty: everybody.
  kit::News<QString> chatPeerId;
  // Where the settings were last asked to go. People may have gone on from there.
  kit::News<SettingsSection> settingsSection;

  bool isDocked(RoomPanel panel) const { return docked.contains(panel); }
  // Those that there is room for.
  QList<RoomPanel> beside() const;
  bool isOpen(RoomPanel panel) const { return sheet == panel || beside().contains(panel); }
  // Whether people have it before them: only then have they seen what it says.
  bool isInSight(RoomPanel panel) const { return isOpen(panel) && !covered.contains(panel); }
  friend bool operator==(const RoomView&, const RoomView&) = default;
};

class RoomViewNotifier : public kit::Notifier<RoomView> {
 public:
  // For a new meeting; only the window's shape stays.
  void reset();
  void setWide(bool wide, int places = 2);

  void toggleMode();
  void showPage(int index, int count);

  // What a button does: an open panel closes, an opened one takes the place of all others.
  void toggle(RoomPanel panel);
  void open(RoomPanel panel);
  void openGroupChat();
  // These two leave the information about the meeting and its options where they are.
  void openDirectChat(const QString& peerId);
  void openSettings(SettingsSection section);
  // The user has gone on to another conversation, which the chat comes back to.
  void keepChatWith(const QString& peerId);

  void setInSight(RoomPanel panel, bool inSight);
  void close(RoomPanel panel);
  // False when nothing was open.
  bool closeAll();

 protected:
  RoomView build() override { return {}; }

 private:
  void show(RoomView next, RoomPanel panel, const QList<RoomPanel>& inPlaceOf);
};

extern const kit::NotifierProvider<RoomViewNotifier> roomViewProvider;

// The program's window is the small one above other programs.
extern const kit::Cell<bool> pipModeProvider;

}  // namespace providers

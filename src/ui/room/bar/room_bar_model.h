// The controls of the open meeting: what their buttons show and do.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "bar_part.h"
#include "bar_state.h"
#include "providers/room_view/room_view.h"

namespace ui {

class RoomBarModel : public BarPart {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool live READ isLive NOTIFY changed FINAL)
  Q_PROPERTY(bool inMeeting READ isInMeeting NOTIFY changed FINAL)
  Q_PROPERTY(bool wide READ isWide NOTIFY changed FINAL)

  Q_PROPERTY(int people READ people NOTIFY changed FINAL)
  Q_PROPERTY(int waiting READ waiting NOTIFY changed FINAL)
  Q_PROPERTY(int unread READ unread NOTIFY changed FINAL)
  Q_PROPERTY(bool participantsOpen READ isParticipantsOpen NOTIFY changed FINAL)
  Q_PROPERTY(bool chatOpen READ isChatOpen NOTIFY changed FINAL)

  Q_PROPERTY(bool gallery READ isGallery NOTIFY changed FINAL)
  Q_PROPERTY(bool canChangeView READ canChangeView NOTIFY changed FINAL)

 public:
  bool isLive() const { return shown_.live; }
  bool isInMeeting() const { return shown_.inMeeting; }
  bool isWide() const { return shown_.wide; }
  int people() const { return shown_.people; }
  int waiting() const { return shown_.waiting; }
  int unread() const { return shown_.unread; }
  bool isParticipantsOpen() const { return shown_.participantsOpen; }
  bool isChatOpen() const { return shown_.chatOpen; }
  bool isGallery() const { return shown_.gallery; }
  bool canChangeView() const { return shown_.canChangeView; }

  Q_INVOKABLE void toggleParticipants() { toggle(providers::RoomPanel::participants); }
  Q_INVOKABLE void toggleChat();
  Q_INVOKABLE void openSettings() { toggle(providers::RoomPanel::settings); }
  Q_INVOKABLE void changeView();

 protected:
  void start() override;

 private:
  BarState read() const;
  void refresh();
  void toggle(providers::RoomPanel panel);

  BarState shown_;
};

}  // namespace ui

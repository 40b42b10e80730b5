// One person in the list of those who are in the meeting.
#pragma once

#include <QSet>

#include "media/media_types.h"
#include "providers/devices/device_button.h"
#include "ui/model/keyed_list_model.h"
#include "ui/room/participant_menu/participant_actions.h"

namespace ui {

struct PanelPerson {
  QString sid;
  QString identity;
  QString name;
  QString initials;
  QString badge;  // "Host" or "Co-host"
  bool isPhone = false;
  bool speaking = false;
  bool sharing = false;
  bool handRaised = false;
  bool microphoneOn = false;
  bool cameraOn = false;
  // What pressing the two signs does; they are no buttons when it is nothing.
  ParticipantMediaAction microphoneAction = ParticipantMediaAction::none;
  ParticipantMediaAction cameraAction = ParticipantMediaAction::none;
  QString microphoneTip;
  QString cameraTip;

  bool operator==(const PanelPerson&) const = default;
};

using PanelPeople = KeyedListModel<PanelPerson>;
QList<PanelPeople::Column> panelPersonColumns();

// What of the meeting matters for its people.
struct PanelContext {
  bool actsAsHost = false;  // the user
  bool handRaised = false;  // his own
  providers::DeviceButton microphone;
  providers::DeviceButton camera;
  QSet<QString> raisedHands;
  QSet<QString> coHosts;
  QStringList sharers;
  QString language;

  bool operator==(const PanelContext&) const = default;
};

PanelPerson describePerson(const media::Participant& person, const PanelContext& context);

}  // namespace ui

// The user's own room as it is set up, and whether somebody is in there.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "kit/clock.h"
#include "providers/meetings/personal_room.h"
#include "ui/meeting_share/invitation.h"
#include "ui/model/page_model.h"

namespace ui {

class PersonalRoomModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  // Neither of the two while there is a room to show.
  Q_PROPERTY(bool loading READ loading NOTIFY changed FINAL)
  Q_PROPERTY(bool unavailable READ unavailable NOTIFY changed FINAL)
  Q_PROPERTY(QString meetingUuid READ meetingUuid NOTIFY changed FINAL)
  Q_PROPERTY(QString topic READ topic NOTIFY changed FINAL)
  Q_PROPERTY(QString number READ number NOTIFY changed FINAL)  // "8412 0000 1234 5678"
  // Both are empty unless one can call in.
  Q_PROPERTY(QStringList dialInNumbers READ dialInNumbers NOTIFY changed FINAL)
  Q_PROPERTY(QString phonePin READ phonePin NOTIFY changed FINAL)
  Q_PROPERTY(bool hasPasscode READ hasPasscode NOTIFY changed FINAL)
  Q_PROPERTY(QString passcode READ passcode NOTIFY changed FINAL)  // the service may not tell it
  Q_PROPERTY(QString waitingRoom READ waitingRoom NOTIFY changed FINAL)  // who waits; may be empty
  // {text, on}
  Q_PROPERTY(QVariantList video READ video NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList permissions READ permissions NOTIFY changed FINAL)
  Q_PROPERTY(QString screenSharing READ screenSharing NOTIFY changed FINAL)
  Q_PROPERTY(int maxParticipants READ maxParticipants NOTIFY changed FINAL)
  Q_PROPERTY(bool occupied READ occupied NOTIFY changed FINAL)

 public:
  bool loading() const { return loading_; }
  bool unavailable() const { return !loading_ && !room_; }
  QString meetingUuid() const { return room().meetingUuid; }
  QString topic() const { return room().title; }
  QString number() const;
  QStringList dialInNumbers() const { return invitation().dialInNumbers; }
  QString phonePin() const { return invitation().dialInPin; }
  bool hasPasscode() const { return room().isPasswordProtected; }
  QString passcode() const { return invitation().passcode; }
  QString waitingRoom() const;
  QVariantList video() const;
  QVariantList permissions() const;
  QString screenSharing() const;
  int maxParticipants() const { return static_cast<int>(room().maxParticipants); }
  bool occupied() const { return occupied_; }

  Q_INVOKABLE void reload();
  Q_INVOKABLE void openSettings();
  // Asks first: the old one stops working.
  Q_INVOKABLE void renewPhonePin();

 protected:
  void start() override;

 private:
  const data::MeetingModel& room() const;
  Invitation invitation() const;
  void take(const kit::AsyncValue<providers::PersonalRoom>& value);
  // While the room is open, somebody may come or go.
  void watchDoor(bool open);
  kit::Task<> renewPin();

  providers::PersonalRoom room_;
  bool loading_ = true;
  bool watching_ = false;
  bool occupied_ = false;
  kit::Subscription roster_;
  kit::Timer looking_;
};

}  // namespace ui

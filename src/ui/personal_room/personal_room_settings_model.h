// The settings of the user's own room, as a form.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "providers/meetings/personal_room.h"
#include "ui/model/form_choice.h"
#include "ui/model/form_model.h"

namespace ui {

class PersonalRoomSettingsModel : public FormModel {
  Q_OBJECT
  QML_ELEMENT
  // The room is there, and the fields with it.
  Q_PROPERTY(bool ready READ ready NOTIFY changed FINAL)
  Q_PROPERTY(bool unavailable READ unavailable NOTIFY changed FINAL)
  Q_PROPERTY(QString topic READ topic NOTIFY changed FINAL)

  Q_PROPERTY(ui::FormField* number READ number CONSTANT FINAL)
  Q_PROPERTY(ui::FormChoice* usesPasscode READ usesPasscode CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* passcode READ passcode CONSTANT FINAL)
  Q_PROPERTY(ui::FormChoice* waitingRoom READ waitingRoom CONSTANT FINAL)
  Q_PROPERTY(ui::FormChoice* dialIn READ dialIn CONSTANT FINAL)
  Q_PROPERTY(ui::FormChoice* joinBeforeHost READ joinBeforeHost CONSTANT FINAL)
  Q_PROPERTY(ui::FormChoice* muteOnEntry READ muteOnEntry CONSTANT FINAL)
  Q_PROPERTY(ui::FormChoice* hostVideo READ hostVideo CONSTANT FINAL)
  Q_PROPERTY(ui::FormChoice* participantVideo READ participantVideo CONSTANT FINAL)
  Q_PROPERTY(ui::FormChoice* allowRename READ allowRename CONSTANT FINAL)
  Q_PROPERTY(ui::FormChoice* participantChat READ participantChat CONSTANT FINAL)
  Q_PROPERTY(ui::FormChoice* autoRecord READ autoRecord CONSTANT FINAL)
  Q_PROPERTY(ui::FormChoice* recordingLocation READ recordingLocation CONSTANT FINAL)  // "CLOUD"
  Q_PROPERTY(ui::FormChoice* participantShare READ participantShare CONSTANT FINAL)

  // The room has a passcode, and the service does not tell which.
  Q_PROPERTY(bool hasSecretPasscode READ hasSecretPasscode NOTIFY changed FINAL)
  // What the plan and the service leave out is not shown.
  Q_PROPERTY(bool offersWaitingRoom READ offersWaitingRoom NOTIFY changed FINAL)
  Q_PROPERTY(bool offersDialIn READ offersDialIn NOTIFY changed FINAL)
  Q_PROPERTY(bool offersRecordingLocation READ offersRecordingLocation NOTIFY changed FINAL)

 public:
  PersonalRoomSettingsModel();

  bool ready() const { return held_ != nullptr; }
  bool unavailable() const { return unavailable_; }
  QString topic() const { return held_ ? held_->title : QString(); }

  FormField* number() { return &number_; }
  FormChoice* usesPasscode() { return &usesPasscode_; }
  FormField* passcode() { return &passcode_; }
  FormChoice* waitingRoom() { return &waitingRoom_; }
  FormChoice* dialIn() { return &dialIn_; }
  FormChoice* joinBeforeHost() { return &joinBeforeHost_; }
  FormChoice* muteOnEntry() { return &muteOnEntry_; }
  FormChoice* hostVideo() { return &hostVideo_; }
  FormChoice* participantVideo() { return &participantVideo_; }
  FormChoice* allowRename() { return &allowRename_; }
  FormChoice* participantChat() { return &participantChat_; }
  FormChoice* autoRecord() { return &autoRecord_; }
  FormChoice* recordingLocation() { return &recordingLocation_; }
  FormChoice* participantShare() { return &participantShare_; }

  bool hasSecretPasscode() const;
  bool offersWaitingRoom() const;
  bool offersDialIn() const;
  bool offersRecordingLocation() const;

  Q_INVOKABLE void save();
  Q_INVOKABLE void reload();

  // The number that the page closes with once it has finished().
  Q_INVOKABLE QString savedNumber() const { return held_ ? held_->meetingUuid : QString(); }

 protected:
  void start() override;

 private:
  void fill(const data::MeetingModel& room);
  bool keepsSecretPasscode() const;
  providers::PersonalRoomChange change();

  // What the service has, also after a save that went half-way.
  std::shared_ptr<data::MeetingModel> held_;
  bool unavailable_ = false;

  FormField number_;
  FormChoice usesPasscode_{false};
  FormField passcode_;
  FormChoice waitingRoom_{false}, dialIn_{false}, joinBeforeHost_{false}, muteOnEntry_{false},
      hostVideo_{true}, participantVideo_{true}, allowRename_{true}, participantChat_{true},
      autoRecord_{false}, participantShare_{true};
  FormChoice recordingLocation_{QStringLiteral("CLOUD")};
};

}  // namespace ui

// The page before the meeting: camera, microphone and devices are chosen while the service says
// whether and how the meeting can be entered.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "device_advice.h"
#include "kit/clock.h"
#include "providers/meetings/entry_facts.h"
#include "ui/model/form_field.h"

namespace ui {

class PreMeetingModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ FINAL)
  // The host has just begun the meeting.
  Q_PROPERTY(bool starting MEMBER starting_ FINAL)

  Q_PROPERTY(bool preparing READ preparing NOTIFY changed FINAL)
  Q_PROPERTY(QString blockTitle READ blockTitle NOTIFY changed FINAL)
  Q_PROPERTY(QString blockText READ blockText NOTIFY changed FINAL)
  Q_PROPERTY(QString title READ title NOTIFY changed FINAL)
  Q_PROPERTY(QString ownName READ ownName NOTIFY changed FINAL)
  Q_PROPERTY(QString notice READ notice NOTIFY changed FINAL)
  Q_PROPERTY(bool startsMeeting READ startsMeeting NOTIFY changed FINAL)
  Q_PROPERTY(bool joining MEMBER joining_ NOTIFY changed FINAL)

  Q_PROPERTY(ui::DeviceAdvice* advice READ advice CONSTANT FINAL)
  Q_PROPERTY(bool cameraOn MEMBER cameraOn_ NOTIFY changed FINAL)
  Q_PROPERTY(bool microphoneOn READ isMicrophoneOn NOTIFY changed FINAL)
  Q_PROPERTY(bool microphoneAvailable MEMBER microphoneAvailable_ NOTIFY changed FINAL)
  // The host may keep participants from it.
  Q_PROPERTY(bool cameraAllowed READ isCameraAllowed NOTIFY changed FINAL)
  Q_PROPERTY(bool microphoneAllowed READ isMicrophoneAllowed NOTIFY changed FINAL)
  Q_PROPERTY(bool switchingCamera READ isSwitchingCamera NOTIFY changed FINAL)
  // How loud the microphone is, from low to high sounds.
  Q_PROPERTY(QVariantList levels READ levels NOTIFY levelsChanged FINAL)

 public:
  ~PreMeetingModel() override;

  bool preparing() const { return !ready_ && failure_.isEmpty() && !facts_.blockReason; }
  QString blockTitle() const;
  QString blockText() const;
  const QString& title() const { return facts_.title; }
  QString ownName() const;
  QString notice() const { return shown(notice_); }
  bool startsMeeting() const { return facts_.isHost && (starting_ || !facts_.isStarted); }
  DeviceAdvice* advice() { return &advice_; }
  bool isCameraAllowed() const { return cameraAvailable_ && facts_.cameraAllowed; }
  // Whether it would be heard: the system may have muted it.
  bool isMicrophoneOn() const;
  bool isMicrophoneAllowed() const { return microphoneAvailable_ && facts_.microphoneAllowed; }
  bool isSwitchingCamera() const;
  QVariantList levels() const;

  Q_INVOKABLE void toggleCamera();
  Q_INVOKABLE void toggleMicrophone();
  Q_INVOKABLE void openDeviceSettings(bool atBackgrounds = false);
  Q_INVOKABLE void join();
  // To where the user came from.
  Q_INVOKABLE void leave();

 Q_SIGNALS:
  void levelsChanged();

 protected:
  void start() override;

 private:
  kit::Task<> prepare();
  kit::Task<> leaveLiveRoom();
  kit::Task<> askService();
  kit::Task<> askAtDoor();
  kit::Task<bool> microphoneAnswers();
  void renew(const providers::EntryFacts& facts);
  void adopt(const providers::EntryFacts& facts);
  void followDevices();
  void lookAtCamera();
  void switchMicrophone();
  void listen();
  kit::Task<> enter();

  QString meetingId_;
  bool starting_ = false;

  DeviceAdvice advice_;
  providers::EntryFacts facts_;
  kit::Completer<> answered_;  // by the service
  kit::Timer asking_;          // again and again
  QString failure_;
  Message notice_ = nullptr;
  bool ready_ = false;
  bool joining_ = false;
  bool cameraOn_ = false;
  bool microphoneOn_ = false;
  bool cameraAvailable_ = false;
  bool microphoneAvailable_ = false;
};

}  // namespace ui

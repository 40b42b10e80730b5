// The form that schedules a meeting, or with a `meetingId` changes one.
#pragma once

#include "meeting_plan.h"
#include "providers/meetings/meeting_details.h"
#include "saving_meeting.h"
#include "ui/invite/invite_model.h"
#include "ui/model/form_choice.h"
#include "ui/model/form_model.h"

namespace ui {

class CreateMeetingModel : public FormModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ NOTIFY changed FINAL)
  Q_PROPERTY(bool editing READ editing NOTIFY changed FINAL)
  Q_PROPERTY(bool loading READ loading NOTIFY changed FINAL)
  Q_PROPERTY(QString failure READ failure NOTIFY changed FINAL)

  Q_PROPERTY(ui::FormField* title READ title CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* agenda READ agenda CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* passcode READ passcode CONSTANT FINAL)
  // For what is wrong with them: these have controls of their own.
  Q_PROPERTY(ui::FormField* when READ when CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* length READ length CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* series READ series CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* people READ people CONSTANT FINAL)
  Q_PROPERTY(ui::InviteModel* invite READ invite CONSTANT FINAL)
  Q_PROPERTY(QList<ui::Invitee> invitees READ invitees WRITE setInvitees NOTIFY edited FINAL)
  // It begins with people whom an earlier form could not invite.
  Q_PROPERTY(bool hasUninvited READ hasUninvited NOTIFY changed FINAL)

  // A room without set times has none to change.
  Q_PROPERTY(bool hasTimes READ hasTimes NOTIFY changed FINAL)
  Q_PROPERTY(QDate day READ day WRITE setDay NOTIFY changed FINAL)
  Q_PROPERTY(int clock READ clock WRITE setClock NOTIFY changed FINAL)  // minutes since midnight
  Q_PROPERTY(int minutes READ minutes WRITE setMinutes NOTIFY changed FINAL)
  Q_PROPERTY(int longest READ longest NOTIFY changed FINAL)
  Q_PROPERTY(QVariant zone READ zone WRITE setZone NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList zones READ zones NOTIFY changed FINAL)

  Q_PROPERTY(ui::MeetingOptions options READ options WRITE setOptions NOTIFY changed FINAL)
  Q_PROPERTY(ui::Recurrence recurrence READ recurrence WRITE setRecurrence NOTIFY changed FINAL)

  // The meeting has a passcode, and the service does not tell which.
  Q_PROPERTY(bool hasSecretPasscode READ hasSecretPasscode NOTIFY changed FINAL)
  Q_PROPERTY(bool planHasWaitingRoom READ planHasWaitingRoom NOTIFY changed FINAL)
  Q_PROPERTY(bool offersDialIn READ offersDialIn NOTIFY changed FINAL)
  Q_PROPERTY(bool canRecord READ canRecord NOTIFY changed FINAL)
  Q_PROPERTY(bool choosesRecordingPlace READ choosesRecordingPlace NOTIFY changed FINAL)

 public:
  CreateMeetingModel();

  bool busy() const override { return isSaveDue_ || FormModel::busy(); }
  bool editing() const { return !meetingId_.isEmpty(); }
  bool loading() const { return editing() && !meeting_ && loadFailure_.isEmpty(); }
  QString failure() const { return meeting_ ? QString() : loadFailure_; }

  FormField* title() { return &title_; }
  FormField* agenda() { return &agenda_; }
  FormField* passcode() { return &passcode_; }
  FormField* when() { return &when_; }
  FormField* length() { return &length_; }
  FormField* series() { return &series_; }
  FormField* people() { return &people_; }
  InviteModel* invite() { return &invite_; }
  const QList<Invitee>& invitees() const { return invite_.invitees(); }
  void setInvitees(const QList<Invitee>& invitees) { invite_.setInvitees(invitees); }
  bool hasUninvited() const { return hasUninvited_; }

  bool hasTimes() const { return !meeting_ || meeting_->hasTimes(); }
  QDate day() const { return plan().start.day(); }
  void setDay(QDate day);
  int clock() const { return plan().start.clock().msecsSinceStartOfDay() / 60000; }
  void setClock(int minutes);
  int minutes() const;
  void setMinutes(int minutes);
  int longest() const;
  QVariant zone() const;
  void setZone(const QVariant& zone);
  QVariantList zones() const;

  MeetingOptions options() const { return plan().options; }
  void setOptions(const MeetingOptions& options);
  Recurrence recurrence() const { return plan().recurrence; }
  void setRecurrence(const Recurrence& recurrence);
  Q_INVOKABLE QVariantList weekdays() const;  // {value, text, brief}
  Q_INVOKABLE void toggleDay(int weekday);

  bool hasSecretPasscode() const { return filled().options.secretPasscode; }
  bool planHasWaitingRoom() const;
  bool offersDialIn() const;
  bool canRecord() const;
  bool choosesRecordingPlace() const;

  Q_INVOKABLE void reload();
  Q_INVOKABLE void save();

 protected:
  void start() override;

 private:
  using Details = kit::AsyncValue<providers::MeetingWithPeople>;

  void takeDefaults(const data::UserSettings& settings, bool areLatest);
  void takeMeeting(const Details& details);
  MeetingPlan plan() const { return plan_.as<MeetingPlan>(); }
  MeetingPlan filled() const { return plan_.given().value<MeetingPlan>(); }
  void choose(const MeetingPlan& plan);
  void rememberZone();
  Message wrongInStart() const;
  Message wrongInSeries() const;
  Message wrongInPeople();
  PlanAllowance allowance() const;

  QString meetingId_;
  QStringList namedZones_;
  bool defaultsTaken_ = false;
  bool isSaveDue_ = false;  // once the defaults are there

  std::optional<data::MeetingModel> meeting_;
  // What the form was filled with, and what it has tried to save since.
  QList<MeetingPlan> told_;
  QList<data::ParticipantResponse> invitedBefore_;
  bool hasUninvited_ = false;
  QString loadFailure_;
  providers::MeetingTry tries_;

  FormField title_;
  FormField agenda_;
  FormField passcode_;
  FormField when_;
  FormField length_;
  FormField series_;
  FormField people_;  // what stands in the box in which they are found
  FormChoice plan_;
  FormChoice invited_;
  InviteModel invite_;
};

}  // namespace ui

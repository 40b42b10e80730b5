// The operations behind the buttons of the home screens and of the lists of meetings. A page has one:
// what it began ends without a word when the page has gone.
//
//   HomeActions { id: actions }
//   AppButton { onClicked: actions.startMeeting(row.meetingUuid) }
#pragma once

#include <QtQml/qqmlregistration.h>

#include "data/models/user.h"
#include "ui/home_actions/room_invitation.h"
#include "ui/model/errand.h"

namespace ui {

class HomeActions : public PageModel {
  Q_OBJECT
  QML_ELEMENT

 public:
  // Into a meeting as its host. Only one at a time in the whole program, however often one presses.
  Q_INVOKABLE void startInstantMeeting();
  Q_INVOKABLE void startPersonalRoom();
  // Asks first when it is long before its time.
  Q_INVOKABLE void startMeeting(const QString& meetingUuid);
  void startMeeting(const data::MeetingModel& meeting);

  Q_INVOKABLE void joinMeeting(const QString& meetingUuid);
  Q_INVOKABLE void openJoin();
  Q_INVOKABLE void scanQrCode();

  Q_INVOKABLE void scheduleMeeting();
  // The own room has settings of its own.
  Q_INVOKABLE void editMeeting(const QString& meetingUuid);
  Q_INVOKABLE void openMeeting(const QString& meetingUuid);
  Q_INVOKABLE void openRecordings();
  Q_INVOKABLE void openPersonalRoom();

  Q_INVOKABLE void copyMeetingId();
  Q_INVOKABLE void copyInvitation();
  // Writes an e-mail with it; where there is no program for e-mails, it is copied.
  Q_INVOKABLE void sendInvitation();
  // Of any meeting.
  void sendText(const QString& subject, const QString& text, const QString& messageIfCopied);
  Q_INVOKABLE void copyText(const QString& text, const QString& message);

  // The list of past meetings has a row for each time that one was held: all of them go.
  Q_INVOKABLE void deleteMeeting(const QString& meetingUuid, bool past = false);

 Q_SIGNALS:
  void deleted(const QString& meetingUuid);

 protected:
  void start() override {}

 private:
  // Among the meetings that the lists show.
  std::optional<data::MeetingModel> find(const QString& meetingUuid) const;

  using Step = kit::Task<> (HomeActions::*)(QString meetingUuid);
  // Unless a start is on its way already.
  void enterOnce(Step step, const QString& meetingUuid = {});
  kit::Task<> enterInstantMeeting(QString);
  kit::Task<> enterPersonalRoom(QString);
  kit::Task<> enterWhenStarted(kit::Task<data::MeetingModel> starting,
                               QString (*wordsFor)(const QString& failure));
  kit::Task<> enterScheduledMeeting(QString meetingUuid);
  kit::Task<> askAndStart(data::MeetingModel meeting);
  kit::Task<> scan();
  kit::Task<> askAndDelete(QString meetingUuid, bool past);

  // The signed-in user with a room of his own; says so when it is not there yet.
  std::optional<data::UserModel> owner() const;
  kit::Task<QString> invitation(data::UserModel user, InvitationLength length);
  kit::Task<> copyInvitationOf(data::UserModel user);
  kit::Task<> sendInvitationOf(data::UserModel user);
  kit::Task<> writeOrCopy(QString subject, QString text, QString message);

  Errand writing_{*this};  // an e-mail
};

}  // namespace ui

// The join page: finds the meeting that was typed, pasted, scanned or linked, and leads on to its
// preview. Who hosts it starts it from here.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "data/models/meeting.h"
#include "kit/task.h"
#include "ui/model/form_field.h"
#include "ui/model/page_model.h"

namespace ui {

class JoinMeetingModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  // What the page was opened with. The passcode is encoded, as links carry it.
  Q_PROPERTY(QString token MEMBER token_ FINAL)
  Q_PROPERTY(QString pwd MEMBER linkedPasscode_ FINAL)
  Q_PROPERTY(bool rejoin MEMBER rejoin_ FINAL)
  Q_PROPERTY(QString prefillId MEMBER prefillId_ FINAL)
  Q_PROPERTY(QString prefillPassword MEMBER prefillPasscode_ FINAL)

  Q_PROPERTY(ui::FormField* meetingId READ meetingId CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* name READ name CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* passcode READ passcode CONSTANT FINAL)
  Q_PROPERTY(bool asksName READ asksName NOTIFY changed FINAL)
  Q_PROPERTY(bool asksPasscode READ asksPasscode NOTIFY changed FINAL)
  // The button starts the user's own meeting.
  Q_PROPERTY(bool starts READ starts NOTIFY changed FINAL)
  Q_PROPERTY(bool busy READ busy NOTIFY changed FINAL)
  Q_PROPERTY(QString error READ error NOTIFY changed FINAL)
  // Perhaps it is the host who is not signed in.
  Q_PROPERTY(bool offersHostSignIn READ offersHostSignIn NOTIFY changed FINAL)

 public:
  JoinMeetingModel();

  FormField* meetingId() { return &meetingId_; }
  FormField* name() { return &name_; }
  FormField* passcode() { return &passcode_; }
  bool asksName() const;
  bool asksPasscode() const;
  bool starts() const { return isHost() && !isStarted(); }
  bool busy() const { return searching_ || entering_; }
  QString error() const { return shown(error_); }
  bool offersHostSignIn() const;

  Q_INVOKABLE void submit();
  Q_INVOKABLE void scan();
  // Leads back to this meeting afterwards.
  Q_INVOKABLE void signIn();
  Q_INVOKABLE void openTerms() const;
  Q_INVOKABLE void openPrivacyPolicy() const;

  // A meeting joined before, and the guest's name there.
  Q_INVOKABLE void takeRecent(const QString& meetingId, const QString& guestName);

 protected:
  void start() override;

 private:
  bool isSignedIn() const;
  bool isHost() const;
  bool isStarted() const;

  void fillIn();
  kit::Task<> begin();
  void fillInRememberedName();

  void choose(const QString& idOrLink);
  kit::Task<> run();
  // Whether there is a meeting to enter.
  kit::Task<bool> find();
  void tellName();
  kit::Task<> enter();
  kit::Task<> startMeeting();
  kit::Task<> scanCode();
  void leadOn();
  std::optional<QString> neededPasscode() const;

  QString token_, linkedPasscode_, prefillId_, prefillPasscode_;
  bool rejoin_ = false;

  FormField meetingId_, name_, passcode_;
  QString chosen_;  // the meeting that the passcode is for
  std::optional<data::MeetingModel> meeting_;
  Message error_ = nullptr;
  bool begun_ = false;
  bool searching_ = false;
  bool entering_ = false;
};

}  // namespace ui

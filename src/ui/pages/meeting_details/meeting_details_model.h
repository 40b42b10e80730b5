// One meeting, with what can be done there as its host or as a guest: for its page and its pane.
#pragma once

#include "providers/meetings/meeting_details.h"
#include "ui/home_actions/home_actions.h"
#include "ui/meeting_share/invitation.h"
#include "ui/model/page_model.h"

namespace ui {

class MeetingDetailsModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ NOTIFY changed FINAL)
  Q_PROPERTY(bool loading READ loading NOTIFY changed FINAL)
  Q_PROPERTY(QString failure READ failure NOTIFY changed FINAL)

  Q_PROPERTY(QString title READ title NOTIFY changed FINAL)
  Q_PROPERTY(QString description READ description NOTIFY changed FINAL)
  Q_PROPERTY(QString when READ when NOTIFY changed FINAL)
  Q_PROPERTY(QString statusText READ statusText NOTIFY changed FINAL)
  Q_PROPERTY(QString statusIcon READ statusIcon NOTIFY changed FINAL)
  Q_PROPERTY(QString statusTone READ statusTone NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList facts READ facts NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList briefFacts READ briefFacts NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList settings READ settings NOTIFY changed FINAL)
  // The pane's lists: {first, second, last, settings}.
  Q_PROPERTY(QVariantMap denseFacts READ denseFacts NOTIFY changed FINAL)

  Q_PROPERTY(bool isHost READ isHost NOTIFY changed FINAL)
  Q_PROPERTY(bool scheduled READ isScheduled NOTIFY changed FINAL)
  Q_PROPERTY(bool expired READ expired NOTIFY changed FINAL)
  Q_PROPERTY(bool canStart READ canStart NOTIFY changed FINAL)
  Q_PROPERTY(bool canJoin READ canJoin NOTIFY changed FINAL)
  Q_PROPERTY(bool canEnd READ canEnd NOTIFY changed FINAL)
  Q_PROPERTY(bool canEdit READ canEdit NOTIFY changed FINAL)
  Q_PROPERTY(bool canDelete READ canDelete NOTIFY changed FINAL)
  Q_PROPERTY(bool canShare READ canShare NOTIFY changed FINAL)
  Q_PROPERTY(bool canManagePeople READ canManagePeople NOTIFY changed FINAL)
  Q_PROPERTY(bool busy READ busy NOTIFY changed FINAL)

 public:
  bool loading() const { return !state_.hasData() && state_.isLoading(); }
  QString failure() const { return state_.hasData() ? QString() : errorText(); }
  bool busy() const { return busy_; }

  QString title() const { return meeting_ ? meeting_->title : QString(); }
  QString description() const;
  QString when() const;
  QString statusText() const;
  QString statusIcon() const;
  QString statusTone() const;
  QVariantList facts() const;
  QVariantList briefFacts() const;
  QVariantList settings() const;
  QVariantMap denseFacts() const;

  bool isHost() const;
  bool isScheduled() const;
  bool expired() const;
  bool canStart() const { return isHost() && isScheduled() && !expired(); }
  bool canJoin() const;
  bool canEnd() const { return isHost() && isRunning(); }
  bool canEdit() const { return isHost() && isScheduled(); }
  bool canDelete() const { return canEdit() && !meeting_->isPersonal; }
  bool canShare() const;
  bool canManagePeople() const { return isHost() && (isRunning() || canStart()); }

  Q_INVOKABLE void reload();
  Q_INVOKABLE void join();
  Q_INVOKABLE void begin();
  Q_INVOKABLE void end();
  Q_INVOKABLE void edit();
  Q_INVOKABLE void remove();
  Q_INVOKABLE void copy(const QString& value, const QString& message);
  Q_INVOKABLE void copyLink();
  Q_INVOKABLE void copyInvitation();
  Q_INVOKABLE void sendInvitation();
  Q_INVOKABLE void showCode();
  // The PIN of those who call by telephone.
  Q_INVOKABLE void renewPhonePin();

 Q_SIGNALS:
  // There is nothing to show any more.
  void gone();
  // The own room is found under another number now.
  void moved(const QString& number);

 protected:
  void start() override;

 private:
  bool isRunning() const;
  Invitation invitation() const;
  QString invitationText() const;
  QString errorText() const;  // empty without one

  kit::Task<> editPersonalRoom();
  kit::Task<> askAndEnd();
  kit::Task<> renewPin();

  QString meetingId_;
  kit::AsyncValue<providers::MeetingWithPeople> state_;
  std::optional<data::MeetingModel> meeting_;
  HomeActions actions_;
  bool busy_ = false;
};

}  // namespace ui

// Who is invited to a meeting that exists, and how its host adds and removes people.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "providers/meetings/meeting_details.h"
#include "ui/model/keyed_list_model.h"
#include "ui/model/page_model.h"

namespace ui {

class InvitedPeopleModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ NOTIFY changed FINAL)
  // Roles: label (the name, or the address where there is none), address, initials, pictureUrl,
  // role, leads and personId.
  Q_PROPERTY(QAbstractListModel* rows READ rows CONSTANT FINAL)
  Q_PROPERTY(bool busy READ busy NOTIFY changed FINAL)

 public:
  InvitedPeopleModel();

  QAbstractListModel* rows() { return &people_; }
  bool busy() const { return busy_; }

  // Asks whom, and sends the invitations. Who could not be invited before is chosen already.
  Q_INVOKABLE void add();
  // Asks whether it is meant.
  Q_INVOKABLE void remove(qint64 personId);

 protected:
  void start() override;

 private:
  kit::Task<> pickAndInvite();
  QStringList notInvited(QStringList addresses) const;
  kit::Task<> askAndRemove(data::ParticipantResponse person);
  void setBusy(bool busy);

  QString meetingId_;
  bool busy_ = false;
  KeyedListModel<data::ParticipantResponse> people_;
};

}  // namespace ui

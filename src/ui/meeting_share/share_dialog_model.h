// What the share dialog shows, and its copying. It follows the meeting while it is open.
#pragma once

#include <QtQml/qqmlregistration.h>

#include <QVariantList>

#include "ui/meeting_share/invitation.h"
#include "ui/model/page_model.h"

namespace ui {

class ShareDialogModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  // A data::MeetingModel, or the id of the meeting that the user is in.
  Q_PROPERTY(QVariant meeting MEMBER meeting_ FINAL)
  Q_PROPERTY(QString openMeetingId MEMBER openMeetingId_ FINAL)
  Q_PROPERTY(QString title READ title NOTIFY changed FINAL)
  Q_PROPERTY(QString joinLink READ joinLink NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList fields READ fields NOTIFY changed FINAL)  // {label, value}

 public:
  QString title() const { return invitation_.title; }
  QString joinLink() const { return invitation_.joinLink(); }
  QVariantList fields() const;

  Q_INVOKABLE void copy(const QString& value);
  Q_INVOKABLE void share();

 protected:
  void start() override;

 private:
  void look();
  Invitation describe() const;

  QVariant meeting_;
  QString openMeetingId_;
  Invitation invitation_;
};

}  // namespace ui

// What the share dialog shows, and its copying. It follows the meeting while it is open.
#pragma once

#include <QtQml/qqmlregistration.h>

#include <QVariantList>

#include "ui/meeting_share/invitation.h"
#include "ui/meeting_share/share_dialog.h"
#include "ui/model/page_model.h"

namespace ui {

class ShareDialogModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QVariant shared WRITE setShared READ shared FINAL)  // a SharedMeeting
  Q_PROPERTY(QString title READ title NOTIFY changed FINAL)
  Q_PROPERTY(QString joinLink READ joinLink NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList fields READ fields NOTIFY changed FINAL)  // {label, value}

 public:
  QVariant shared() const { return QVariant::fromValue(shared_); }
  void setShared(const QVariant& shared) { shared_ = shared.value<SharedMeeting>(); }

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

  SharedMeeting shared_;
  Invitation invitation_;
};

}  // namespace ui

// The meeting's facts one by one, and their way to the clipboard.
#pragma once

#include <QtQml/qqmlregistration.h>

#include <QVariantList>

#include "ui/meeting_share/invitation.h"
#include "ui/model/page_model.h"

namespace ui {

class MeetingInfoModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ FINAL)
  Q_PROPERTY(QString title READ title NOTIFY changed FINAL)
  // {label, value, isLink}
  Q_PROPERTY(QVariantList fields READ fields NOTIFY changed FINAL)

 public:
  QString title() const;
  QVariantList fields() const;

  Q_INVOKABLE void copyLink() const;
  Q_INVOKABLE void copyAll() const;

 protected:
  void start() override;
  void languageChanged() override { look(); }

 private:
  void look();

  QString meetingId_;
  Invitation invitation_;
  QString host_;
};

}  // namespace ui

// The meetings joined before that fit what is typed on the join page.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "data/models/recent_meeting.h"
#include "ui/model/keyed_list_model.h"
#include "ui/model/page_model.h"

namespace ui {

// All of them for a blank text, at most six, each meeting once.
QList<data::RecentMeeting> suggestMeetings(const QList<data::RecentMeeting>& recent,
                                           const QString& typed);

class RecentMeetingsMenuModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString typed READ typed WRITE setTyped NOTIFY changed FINAL)
  Q_PROPERTY(bool any READ any NOTIFY changed FINAL)
  // Roles: title, meetingId, guestName.
  Q_PROPERTY(QAbstractListModel* meetings READ meetings CONSTANT FINAL)

 public:
  RecentMeetingsMenuModel();

  QString typed() const { return typed_; }
  void setTyped(const QString& text);
  bool any() const { return !recent_.isEmpty(); }
  QAbstractListModel* meetings() { return &meetings_; }

 protected:
  void start() override;

 private:
  void update() { meetings_.setRows(suggestMeetings(recent_, typed_)); }

  QString typed_;
  QList<data::RecentMeeting> recent_;
  KeyedListModel<data::RecentMeeting> meetings_;
};

}  // namespace ui

// The meetings that were entered on this device, also without an account.
#pragma once

#include "data/models/recent_meeting.h"
#include "ui/home_actions/home_actions.h"
#include "ui/model/list_page_model.h"

namespace ui {

class RecentMeetingsModel : public ListPageModel {
  Q_OBJECT
  QML_ELEMENT

 public:
  RecentMeetingsModel();

  QAbstractListModel* rows() override { return &meetings_; }

  // The meeting's page; who is not signed in comes to the page that joins it.
  Q_INVOKABLE void open(const QString& meetingUuid);
  Q_INVOKABLE void join();
  Q_INVOKABLE void copyId(const QString& displayId);
  Q_INVOKABLE void clear();

 protected:
  void start() override;

 private:
  kit::Task<> askAndClear();

  KeyedListModel<data::RecentMeeting> meetings_;
  HomeActions actions_;
};

}  // namespace ui

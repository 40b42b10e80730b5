// A meeting as the lists show it to one user.
#pragma once

#include "providers/meetings/meeting_filter.h"
#include "ui/model/keyed_list_model.h"

namespace ui {

struct MeetingRow {
  data::MeetingModel meeting;
  providers::MeetingRoomsTab tab = providers::MeetingRoomsTab::upcoming;
  bool mine = false;
  providers::DayGroup group = providers::DayGroup::others;
  // Stands above the rows that share it.
  QString day;
  // Shown as what it is now; lists are made anew as time passes.
  kit::Instant now;

  friend bool operator==(const MeetingRow& a, const MeetingRow& b) {
    return a.mine == b.mine && a.tab == b.tab && a.day == b.day && a.meeting == b.meeting;
  }
};

using MeetingRows = KeyedListModel<MeetingRow>;

QList<MeetingRows::Column> meetingColumns();
QVariant keyOfMeeting(const MeetingRow& row);
// The same values by their names, for what shows a single meeting.
QVariantMap meetingValues(const MeetingRow& row);

// The lines of the panel about one meeting: {icon, label, value}.
QVariantList meetingFacts(const MeetingRow& row);

}  // namespace ui

// The meetings that this account, or guests, have joined on this device, the latest first.
#pragma once

#include "data/models/recent_meeting.h"
#include "kit/state/async_value.h"
#include "kit/state/notifier.h"

namespace providers {

class RecentMeetingsNotifier : public kit::Notifier<kit::AsyncValue<QList<data::RecentMeeting>>> {
 public:
  void add(data::RecentMeeting meeting);
  void clear();

 protected:
  Value build() override;
};

extern const kit::NotifierProvider<RecentMeetingsNotifier> recentMeetingsNotifierProvider;

}  // namespace providers

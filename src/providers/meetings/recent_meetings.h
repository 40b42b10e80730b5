// The meetings that were joined on this device, the latest first.
#pragma once

#include "data/models/recent_meeting.h"
#include "kit/state/async_value.h"
#include "kit/state/notifier.h"
#include "kit/task.h"

namespace providers {

class RecentMeetingsNotifier : public kit::Notifier<kit::AsyncValue<QList<data::RecentMeeting>>> {
 public:
  // These throw when the device refuses to remember; the list stays as it was.
  kit::Task<> add(data::RecentMeeting meeting);
  kit::Task<> clear();

 protected:
  Value build() override;

 private:
  kit::Task<> load();
};

extern const kit::NotifierProvider<RecentMeetingsNotifier> recentMeetingsNotifierProvider;

}  // namespace providers
